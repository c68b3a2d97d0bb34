import { type Component, defineAsyncComponent } from 'vue'

const players = import.meta.glob<{ default: Component }>('../player/LoggingVideoPlayer.vue')

/** Plays a video of the form, or an address that is being typed into it. */
export const LoggingVideoPlayer = defineAsyncComponent(async () => {
  const [load] = Object.values(players)
  return load ? (await load()).default : { render: () => null }
})
