/** What a formula of factors and divisors comes to, from left to right; 0 where it would divide by nothing. */
export function calculate(formula: string, figures: Record<string, number>): number {
  const [first = '', ...steps] = formula.split(/\s*([*/])\s*/)
  const valueOf = (word: string) => figures[word] ?? Number(word)
  let result = valueOf(first)
  for (let index = 0; index < steps.length; index += 2) {
    const value = valueOf(steps[index + 1]!)
    if (steps[index] === '*') result *= value
    else result = value ? result / value : 0
  }
  return result
}
