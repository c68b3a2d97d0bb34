import { reactive } from 'vue'
import { post } from '@/core/records/requests'
import type { EntityReference } from '@/core/records/types'

/** Who would be called, and how. */
export interface CallPerson {
  personType: 'Trainer' | 'Trainee' | 'Attendee'
  personRef: EntityReference
  /** "SMS", "EMAIL", "SYSTEM_NOTIFICATION" …: by which the person can be reached. */
  applicableTypes?: string[]
  /** The one that will be used. */
  defaultType?: string
}

export interface SyncTrainingCallCandidate {
  perPerson?: CallPerson[]
  cannotSendTo?: EntityReference[]
  callAlreadySentTo?: { personRef: EntityReference; url: string }[]
}

export interface CallResult {
  recipient: EntityReference
  /** Personal: nobody else may use it. */
  url: string
  failed?: boolean
  failureReason?: string
}

export interface SyncTrainingCallResult {
  callResultsForTrainers?: CallResult[]
  callResultsForTrainees?: CallResult[]
}

/** It takes a trainer, and somebody to be trained. */
export function isSendable({ perPerson = [] }: SyncTrainingCallCandidate): boolean {
  const trainers = perPerson.filter(({ personType }) => personType === 'Trainer').length
  return trainers > 0 && perPerson.length > trainers
}

/** Trainers get their links without being named. */
export function callRequest(trainingSessionId: string, { perPerson = [] }: SyncTrainingCallCandidate) {
  const callTypes: Record<string, string[]> = {}
  for (const { personType, personRef, defaultType } of perPerson)
    if (personType !== 'Trainer' && defaultType) (callTypes[defaultType] ??= []).push(personRef._id)
  return { trainingSessionId, callTypes }
}

/** The call of a live session; once it was sent, its links stay as long as the page. */
export function useSyncCall(sessionId: () => string) {
  const call = reactive({
    candidate: undefined as SyncTrainingCallCandidate | undefined,
    result: undefined as SyncTrainingCallResult | undefined,
    syncCallInProgress: false,

    async populateSyncCall(): Promise<void> {
      call.candidate = await post(['training/populate-sync-training-call', sessionId()], {
        data: {},
        cacheable: false,
      })
    },

    async createWebinarAndPerformSyncCall(): Promise<void> {
      if (call.syncCallInProgress || !call.candidate) return
      call.syncCallInProgress = true
      try {
        call.result = await post('training/create-sync-training', {
          data: callRequest(sessionId(), call.candidate),
        })
      } finally {
        call.syncCallInProgress = false
      }
    },
  })
  return call
}

export type SyncCall = ReturnType<typeof useSyncCall>
