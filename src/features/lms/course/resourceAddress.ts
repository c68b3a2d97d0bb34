import { clientConfig } from '@/core/config'

type Id = string | null | undefined

/** Where the bytes of a stored file are: for a trainee with a content token, or for a signed-in user. */
export function lmsManagedResourcePath(token: Id, resourceId: Id, courseId?: Id): string[] | null {
  if (!resourceId) return null
  if (!token) return ['resource', 'binary-resource', resourceId]
  return courseId
    ? ['tokened-content', token, 'managed-resource', 'binary', resourceId, courseId]
    : ['tokened-content', token, 'managed-resource', 'data', resourceId]
}

export function lmsManagedResourceUrl(token: Id, resourceId: Id, courseId?: Id): string | null {
  const path = lmsManagedResourcePath(token, resourceId, courseId)
  return path && [clientConfig.restBaseUrl, 'tulan', ...path.map(encodeURIComponent)].join('/')
}
