/** "5" means five minutes, and "1230" twelve and a half; other short forms stay as they are. */
export function tidyDuration(text: string): string {
  const typed = text.trim()
  if (typed.includes(':')) return typed
  if (typed.length === 1) return `0${typed}:00`
  return typed.length === 3 || typed.length === 4 ? `${typed.slice(0, 2)}:${typed.slice(2)}` : typed
}

/** The seconds of "12:30"; undefined when the text is no duration. */
export function readDuration(text: string): number | undefined {
  const [, minutes, seconds] = /^(\d+)\s*:\s*(\d+)[^:\d]*$/.exec(text.trim()) ?? []
  return minutes === undefined || Number(seconds) > 59 ? undefined : Number(minutes) * 60 + Number(seconds)
}

const twoDigits = (count: number) => String(count).padStart(2, '0')

/** "05:07"; nothing for a duration of 0. */
export const showDuration = (seconds: number | ''): string =>
  seconds ? `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(Math.floor(seconds % 60))}` : ''
