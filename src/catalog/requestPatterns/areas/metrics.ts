import type { RequestPatterns } from '../requestPattern'

export const metrics: RequestPatterns = {
  createMetric: { request: 'POST|PUT:/tulan/metric', toast: true, overlay: true, analytics: true },
  deleteMetric: { request: 'DELETE:/tulan/metric/<any>', toast: true, overlay: true, analytics: true },
  deleteMetricBulk: {
    request: 'POST:/tulan/metric/delete/bulk',
    toast: true,
    overlay: true,
    analytics: true,
  },
}
