import { type Column, column } from '@/framework/table/columns'
import { type RenderType, rendererService } from '@/framework/renderers/rendererService'
import type { Assignment } from './ownReads'

const links = rendererService.Renderer('ENTITY_RELATION')
const zones = (zone: unknown, type: RenderType, { zoneRefs }: Assignment) =>
  links(zoneRefs?.length ? zoneRefs : zone, type)

/** The reference number has a column of its own. */
const nameLink = (_id: string, renderType: RenderType, { name, type, _class }: Assignment) =>
  links({ _id, name, type: type ?? _class }, renderType)

/** What the user's own lists begin with. */
export const numberAndName = <Row extends Assignment>(): Column<Row>[] =>
  [
    column<Assignment>('FORMS.REFERENCE', 'uniqueName', 'STRING'),
    column<Assignment, string>('LIST.GENERAL.NAME', '_id', nameLink, { card: 'title' }),
  ] as Column<Row>[]

/** Where and when, at the end of the user's own lists. */
export const placeAndTime = <Row extends Assignment>(): Column<Row>[] =>
  [
    column<Assignment>('LOCATION.NAME', 'locationRef', 'ENTITY_RELATION', { module: 'LOCATION' }),
    column<Assignment>('ZONE.NAME_SHORT', 'zoneRef', zones, { module: 'ZONE' }),
    column<Assignment>('FORMS.FINDING_DATE', 'findingDate', 'SORTDATE'),
    column<Assignment>('CREATION_DATE', 'creationDate', 'SORTDATE', { card: 'end', order: 'desc' }),
  ] as Column<Row>[]
