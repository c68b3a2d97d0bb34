/** How the two forms with checkpoints within a video call their fields. */
export interface AttendanceForm {
  /** What the names of a checkpoint's fields begin with. */
  part: 'Checkpoint' | 'Gate'
  /** Only a checkpoint that asks for a click says how long its trainee has. */
  asksTimeOfClicksOnly?: boolean
  texts: {
    interval: string
    minutes: string
    preview: string
    title: string
    hint: string
    after: string
    type: string
    none: string
    completion: string
  }
}

export const videoItemForm: AttendanceForm = {
  part: 'Checkpoint',
  texts: {
    interval: 'LMS_COURSE.VIDEO_ATTENDANCE_INTERVAL_LABEL',
    minutes: 'LMS_COURSE.VIDEO_ATTENDANCE_INTERVAL_MINUTES',
    preview: 'LMS_COURSE.VIDEO_ATTENDANCE_SEGMENT_PREVIEW',
    title: 'LMS_COURSE.VIDEO_CHECKPOINTS_TITLE',
    hint: 'LMS_COURSE.VIDEO_CHECKPOINTS_HINT',
    after: 'LMS_COURSE.VIDEO_CHECKPOINT_AFTER',
    type: 'LMS_COURSE.VIDEO_CHECKPOINT_TYPE',
    none: 'LMS_COURSE.VIDEO_CHECKPOINT_TYPE_NONE',
    completion: 'LMS_COURSE.VIDEO_ATTENDANCE_COMPLETION_CHECKPOINT_HINT',
  },
}

export const compiledVideoForm: AttendanceForm = {
  part: 'Gate',
  asksTimeOfClicksOnly: true,
  texts: {
    interval: 'LMS_COURSE.COMPILED_VIDEO_INTERVAL_LABEL',
    minutes: 'LMS_COURSE.COMPILED_VIDEO_INTERVAL_MINUTES',
    preview: 'LMS_COURSE.COMPILED_VIDEO_SEGMENT_PREVIEW',
    title: 'LMS_COURSE.COMPILED_VIDEO_GATES_TITLE',
    hint: 'LMS_COURSE.COMPILED_VIDEO_GATES_HINT',
    after: 'LMS_COURSE.COMPILED_VIDEO_GATE_AFTER_SEGMENT',
    type: 'LMS_COURSE.COMPILED_VIDEO_GATE_TYPE',
    none: 'LMS_COURSE.COMPILED_VIDEO_GATE_NONE',
    completion: 'LMS_COURSE.COMPILED_VIDEO_COMPLETION_GATE_HINT',
  },
}

/** The kinds of checkpoints, within a video or standing alone. */
export const checkpointTypes = [
  { value: 'clickContinue', label: 'LMS_COURSE.ADD_ATTENDANCE_OPTION_CLICK_CONTINUE' },
  { value: 'dataCompare', label: 'LMS_COURSE.ADD_ATTENDANCE_OPTION_DATA_COMPARE' },
  { value: 'quiz', label: 'LMS_COURSE.ADD_ATTENDANCE_OPTION_QUIZ' },
]

/** By the class of a checkpoint: how its field for the time to answer ends. */
export const timeNames = { clickContinue: '', dataCompare: 'DataCompare', quiz: 'Quiz', none: '' } as const
