// Sets a global that tells later scripts the login type is admin.
window.loginType = 'admin'
