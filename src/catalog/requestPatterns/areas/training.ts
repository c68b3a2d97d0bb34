import type { RequestPatterns } from '../requestPattern'

export const training: RequestPatterns = {
  completeTrainingSession: { request: 'POST:/tulan/training/complete', toast: true, overlay: true },
  deleteCustomCertificateSpec: {
    request: 'DELETE:/tulan/custom-certificate-spec/<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteCustomTrainingSpec: {
    request: 'DELETE:/tulan/custom-training-spec/<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteQuestion: { request: 'DELETE:/tulan/question/<any>', toast: true, overlay: true, analytics: true },
  deleteQuizSpec: { request: 'DELETE:/tulan/quiz-spec/<any>', toast: true, overlay: true, analytics: true },
  deleteTrainingSession: {
    request: 'DELETE:/tulan/training/<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteVideoResource: { request: 'DELETE:/tulan/video-resource/<any>', toast: true, analytics: true },
  saveCustomCertificateSpec: {
    request: 'POST|PUT:/tulan/custom-certificate-spec',
    toast: true,
    overlay: true,
    analytics: true,
  },
  saveCustomTrainingSpec: {
    request: 'POST|PUT:/tulan/custom-training-spec',
    toast: true,
    overlay: true,
    analytics: true,
  },
  saveQuestion: { request: 'POST|PUT:/tulan/question', toast: true, overlay: true, analytics: true },
  saveQuizSpec: { request: 'POST:/tulan/quiz-spec', toast: true, overlay: true, analytics: true },
  saveTrainingSession: { request: 'POST:/tulan/training', toast: true },
  trainingReportQuery: {
    request: 'POST:/tulan/company-training-report/query<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  updateTrainingSession: { request: 'PUT:/tulan/training', toast: true },
}
