/*
 * Installs the bridge on the Capacitor shell when the script loads.
 */
import { capacitorShell } from '../capacitorShell'
import { installBridge } from '../deviceBridge'

installBridge(capacitorShell())
