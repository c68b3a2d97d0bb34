/*
 * Installs the bridge on a simulated phone, which window.simulatedPhone makes reachable from
 * outside.
 */
import { installBridge } from '../deviceBridge'
import { type SimulatedPhone, simulatedShell } from '../simulatedShell'

declare global {
  interface Window {
    simulatedPhone: SimulatedPhone
  }
}

const { shell, phone } = simulatedShell()
window.simulatedPhone = phone
installBridge(shell)
