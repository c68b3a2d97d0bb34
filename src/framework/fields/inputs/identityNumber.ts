/** The last two digits follow from the others. */
export function isIdentityNumber(text: string): boolean {
  if (!/^[1-9]\d{10}$/.test(text)) return false
  const digits = [...text].map(Number)
  const sum = (from: number, by: number) =>
    digits.slice(0, 9).reduce((total, digit, index) => total + (index % by === from ? digit : 0), 0)
  // Nine times counts as minus one here, without negative remainders. 10000000146: 2 * 7 ends in
  // 4, then 2 + 4 is 6.
  const tenth = (sum(0, 2) * 7 + sum(1, 2) * 9) % 10
  return digits[9] === tenth && digits[10] === (sum(0, 1) + tenth) % 10
}
