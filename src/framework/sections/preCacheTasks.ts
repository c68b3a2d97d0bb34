export type PreCacheTask = () => Promise<unknown>

declare module '@/framework/sections/contributions' {
  interface Contributions {
    /** By module id: reads what the module's forms need without a connection. */
    preCacheTasks: PreCacheTask
  }
}
