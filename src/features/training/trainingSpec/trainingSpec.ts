import { post } from '@/core/records/requests'
import type { EntityReference } from '@/core/records/types'
import { fixedMinutesOf, type SessionSpec, type TrainingCategory } from '../training/trainingSession'

/** A topic of a training, as its record has it. */
export interface DefaultTrainingCategory extends TrainingCategory {
  type?: string
}

/** Which employees a training, a certificate or a course is for. */
export interface EmployeeRequirementStrategy {
  _class?: string
  dynamicGroupRefs?: EntityReference[]
  stdGroupSpecRef?: EntityReference
  companyContainerRefs?: EntityReference[]
}

/** A kind of training that a tenant gives. */
export interface CustomTrainingSpec extends SessionSpec {
  necessityStrategy?: { _class?: string }
  requirementStrategy?: EmployeeRequirementStrategy
  defaultTrainingCategories?: DefaultTrainingCategory[]
  /** Given online. */
  remoteTraining?: boolean
  quizRequired?: boolean
  quizInfo?: { quizSpecRef?: EntityReference; numberOfQuestion?: number; requiredScore?: number }
}

/** Every training of a tenant, with those of the system. */
export const readTrainingSpecs = async (ownerId?: string): Promise<CustomTrainingSpec[]> =>
  (await post<CustomTrainingSpec[] | null>(['custom-training-spec/all-included-default', ownerId])) ?? []

/** A training that counts as one of the system's own takes an hour at least. */
export const leastMinutes = (spec: CustomTrainingSpec): number => (spec.satisfyingTrainingSpecRef ? 60 : 10)

/** Topics are numbered by their place, after the training's code if it has one. */
export function numberCategories({ code, defaultTrainingCategories }: CustomTrainingSpec): void {
  const prefix = code?.trim()
  defaultTrainingCategories?.forEach((category, index) => {
    category._id = prefix ? `${prefix}.${index + 1}` : index + 1
  })
}

export function addCategory(spec: CustomTrainingSpec): void {
  spec.defaultTrainingCategories ??= []
  spec.defaultTrainingCategories.push({
    type: 'com.halvestor.tulan.model.training.TrainingCategory',
    _id: '',
    defaultDurationMins: 0,
  })
  numberCategories(spec)
}

export function removeCategory(spec: CustomTrainingSpec, index: number): void {
  spec.defaultTrainingCategories?.splice(index, 1)
  numberCategories(spec)
}

export const sumOfCategories = ({ defaultTrainingCategories = [] }: CustomTrainingSpec): number =>
  defaultTrainingCategories.reduce((sum, { defaultDurationMins }) => sum + (defaultDurationMins ?? 0), 0)

/** Together the topics have to take as long as the training. */
export const hasOtherSum = (spec: CustomTrainingSpec): boolean =>
  !!spec.defaultTrainingCategories?.length && sumOfCategories(spec) !== (fixedMinutesOf(spec) ?? 0)
