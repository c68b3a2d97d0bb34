import type { RequestPatterns } from '../requestPattern'

export const system: RequestPatterns = {
  account: { request: 'GET:/account<any>', toast: true },
  createUser: { request: 'PUT:/tulan/user', toast: true, analytics: true },
  deactivateManagingEntity: {
    request: 'DELETE:/admin/managingEntity/deactivate/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteManagingEntity: {
    request: 'DELETE:/admin/managingEntity/<id>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteResource: {
    request: 'DELETE:/tulan/resource/managed-resource/<any>',
    except: '<any>?byPassApproval',
    toast: true,
    overlay: true,
  },
  deleteSubcontractorDocumentTemplate: {
    request: 'DELETE:/tulan/user-saved-info-template/<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  deleteUser: {
    request: 'DELETE:/tulan/user/<any>',
    except: 'DELETE:/tulan/user/subcontractor-user<any>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  demoRequest: { request: 'POST:/tulan/demo', toast: true, analytics: true },
  entityBulk: { request: 'PUT:/tulan/entity/<word>/bulk', toast: true, analytics: true },
  findByCode: { request: 'GET:/tulan/name-like/qr/<some>', toast: true },
  login: { request: 'POST:/login<any>', overlay: true },
  newResource: { request: 'POST:/tulan/resource/managed-resource', toast: true, analytics: true },
  passwordReminder: {
    request: ['GET:/password-reminder<any>', 'GET:/passwordreminder<any>'],
    ignoreCase: true,
    toast: true,
    overlay: true,
    analytics: true,
  },
  reactivateManagingEntity: {
    request: ['POST:/admin/managingEntity/reactivate/<id>', 'DELETE:/admin/managingEntity/reactivate/<id>'],
    toast: true,
    overlay: true,
    analytics: true,
  },
  reassignAllTasks: {
    request: 'POST:/tulan/user/<some>/reassign-tasks/<some>',
    toast: true,
    overlay: true,
    analytics: true,
  },
  resetPassword: { request: 'GET:/reset-password<some>', toast: true, overlay: true, analytics: true },
  saveCustomPrescriptionTemplate: {
    request: 'POST|PUT:/tulan/user-saved-info-template',
    toast: true,
    overlay: true,
    analytics: true,
  },
  updateUser: { request: 'PUT:/tulan/user/<any>', toast: true, analytics: true },
}
