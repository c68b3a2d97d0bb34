/** Runs an action to its end. A failure that the user knows of needs nothing more. */
export async function attempt(action: () => unknown): Promise<void> {
  try {
    await action()
  } catch (failure) {
    if (!Object(failure)._ignorable) console.error(failure)
  }
}
