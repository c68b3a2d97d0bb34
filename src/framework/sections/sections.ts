import type { ModuleCondition, RightCondition } from '@/catalog'
import { everybody } from '@/catalog/conditions'
import { viewer } from '@/core/session/viewer'
import type { LazyComponent } from '../router/stateDef'

/**
 * The places where pages show sections of other modules, each with the props that it hands over.
 *
 * @example
 * declare module '@/framework/sections/sections' {
 *   interface SectionPlaces { 'company.sections': { company: Company } }
 * }
 */
export interface SectionPlaces {
  /** Among the buttons above every page while there is a connection. */
  'frame.header': object
}

export type PlaceName = keyof SectionPlaces

export interface SectionOptions<Props> {
  /** Lower numbers come first; 0 by default. */
  order?: number
  /** Modules that must be enabled. */
  module?: ModuleCondition
  /** Rights that the user needs; `everybody` for a part of what the page is about. */
  permission: RightCondition
  when?(props: Props): boolean
}

export interface Section extends SectionOptions<object> {
  place: string
  component: LazyComponent
}

/** Makes it a type error when the component needs a prop that the place doesn't hand over. */
type FitsInto<Place extends PlaceName, Loaded> = Loaded extends new () => { $props: infer Props }
  ? SectionPlaces[Place] & { key: string } extends Props
    ? unknown
    : { needsPropsThatThePlaceLacks: Props }
  : unknown

/**
 * Declares a component for a place on another page. It gets those props of the place that it declares, and
 * is loaded only where its conditions hold.
 *
 * @example
 * sections: [section('company.sections', () => import('./CompanyJobs.vue'), { permission: 'JOB_LIST' })]
 */
export function section<Place extends PlaceName, Loaded>(
  place: Place,
  component: (() => Promise<{ default: Loaded }>) & NoInfer<FitsInto<Place, Loaded>>,
  options: SectionOptions<SectionPlaces[Place]>,
): Section {
  return { ...options, place, component: component as LazyComponent }
}

type RegisteredSection = Section & { id: number }

const sections = new Map<string, RegisteredSection[]>()

export function registerSection(added: Section): void {
  const known = sections.get(added.place) ?? []
  const all = [...known, { ...added, id: known.length }]
  all.sort((one, other) => (one.order ?? 0) - (other.order ?? 0))
  sections.set(added.place, all)
}

/** The sections of a place that the user sees with these props, in their order. */
export function sectionsAt<Place extends PlaceName>(
  place: Place,
  props: SectionPlaces[Place],
): RegisteredSection[] {
  const user = viewer()
  return (sections.get(place) ?? []).filter(
    ({ module, permission, when }) =>
      (!module || user?.isModuleEnabled(module)) &&
      (permission === everybody || user?.hasPermissions(permission)) &&
      (!when || when(props)),
  )
}
