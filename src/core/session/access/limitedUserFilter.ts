/** Leaves out the users with a limited account. */
export const checkUserClass = <User extends { _class?: string }>(users: User[]): User[] =>
  users.filter((user) => user._class !== '.LimitedUser')
