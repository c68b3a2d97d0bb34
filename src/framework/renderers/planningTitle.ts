/**
 * Picks the renderer and the field that title an item in a planning table. The item's `_class` is
 * looked up first; `type` counts just where the class is absent or not listed, and then
 * 'TRAINING_SESSION' is the one value that helps. Anything else gives undefined, so the result has
 * to be checked before use.
 */
interface PlannedItem {
  _class?: string
  type?: string
}

interface PlanningTitle {
  /** The renderer kind. */
  renderer: 'TASK' | 'PREVENTIVE' | 'TRAININGSESSION' | 'MONITORABLE'
  /** The field that it is given. */
  model: '_id' | 'name'
}

/**
 * Shared by several classes below, so a change here reaches them together.
 */
const task: PlanningTitle = { renderer: 'TASK', model: '_id' }
const trainingSession: PlanningTitle = { renderer: 'TRAININGSESSION', model: '_id' }
const monitorable: PlanningTitle = { renderer: 'MONITORABLE', model: 'name' }

const titles: Record<string, PlanningTitle> = {
  'com.halvestor.tulan.service.activiti.TulanActivitiTask': task,
  'com.halvestor.tulan.model.simpletask.SimpleTask': task,
  'com.halvestor.tulan.model.workplan.UnrealizedActivitiTask': task,
  'com.halvestor.tulan.model.preventive.PreventiveAction': { renderer: 'PREVENTIVE', model: '_id' },
  'com.halvestor.tulan.model.training.TrainingSession': trainingSession,
  'com.halvestor.tulan.model.monitoring.MonitoringPlanItem': monitorable,
  'com.halvestor.tulan.model.monitoring.Monitorable': monitorable,
  '.Monitorable': monitorable,
}

/** How a planning table titles an item. */
export const planningTitle = ({ _class = '', type }: PlannedItem): PlanningTitle | undefined =>
  titles[_class] ?? (type === 'TRAINING_SESSION' ? trainingSession : undefined)
