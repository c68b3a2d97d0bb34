import { clientConfig } from '@/core/config'

/** Where the bytes of a stored file are: for a trainee with a content token, or for a signed-in user. */
export function lmsManagedResourceUrl(
  token: string | null | undefined,
  resourceId: string | null | undefined,
  courseId?: string | null,
): string | null {
  if (!resourceId) return null
  const segments = !token
    ? ['resource', 'binary-resource', resourceId]
    : courseId
      ? ['tokened-content', token, 'managed-resource', 'binary', resourceId, courseId]
      : ['tokened-content', token, 'managed-resource', 'data', resourceId]
  return [clientConfig.restBaseUrl, 'tulan', ...segments.map(encodeURIComponent)].join('/')
}
