// Prints the router's states as JSON, for the browser test that opens them all.
import { loadClient } from './loadClient.ts'

const { states } = await loadClient()
process.stdout.write(JSON.stringify(states), () => process.exit())
