import type { RequestPatterns } from '../requestPattern'

export const cooperation: RequestPatterns = {
  completeTask: {
    request: 'GET:/tulan/simple-task/<some>/complete',
    toast: true,
    overlay: true,
    analytics: true,
  },
  createIncentive: { request: 'POST:/tulan/incentive', toast: true, analytics: true },
  deleteDrill: { request: 'DELETE:/tulan/drill/<any>', toast: true, overlay: true, analytics: true },
  deleteEmergencyPlan: {
    request: 'DELETE:/tulan/emergencyPlan/<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteIncentive: { request: 'DELETE:/tulan/incentive/<any>', toast: true, overlay: true, analytics: true },
  deleteMeeting: { request: 'DELETE:/tulan/meeting/<any>', toast: true, overlay: true, analytics: true },
  deleteMeetingDecision: {
    request: 'DELETE:/tulan/meeting-content-item/<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteSuggestion: {
    request: 'DELETE:/tulan/suggestion/<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  getProcess: {
    request: 'GET:/tulan/simple-task/process-instance/<some>/process-info',
    overlay: true,
    analytics: true,
  },
  listTasks: { request: 'GET|POST:/tulan/simple-task/query', overlay: true },
  reassignTask: { request: 'PUT:/tulan/simple-task/<some>/reassign', toast: true, analytics: true },
  saveDrill: { request: 'POST|PUT:/tulan/drill', toast: true, analytics: true },
  saveEmergencyPlan: { request: 'POST|PUT:/tulan/emergencyPlan', toast: true, analytics: true },
  saveMeeting: { request: 'POST|PUT:/tulan/meeting', toast: true, analytics: true },
  saveMeetingContentItem: { request: 'POST:/tulan/meeting-content-item', toast: true, analytics: true },
  saveSuggestion: { request: 'POST:/tulan/suggestion', toast: true, analytics: true },
  sendDrillCall: {
    request: 'GET:/tulan/drill/send-drill-call/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  sendMeetingCall: {
    request: 'GET:/tulan/meeting/send-meeting-call/<id>',
    toast: true,
    overlay: true,
    analytics: true,
    buttons: {
      confirmButtonLabel: 'MEETING.ACTIONS.SEND_CALL',
      confirmButtonStyle: 'success',
      cancelButtonLabel: 'ACTIONS.CANCEL',
      cancelButtonStyle: 'danger',
    },
  },
  setDueDate: { request: 'PUT:/tulan/simple-task/<some>/setDueDate', toast: true },
  uncompleteTask: { request: 'GET:/tulan/simple-task/<some>/uncomplete', toast: true, analytics: true },
}
