import type { Component } from 'vue'

/** A block that a feature adds. */
export interface BlockTool {
  /** Key of its name in the menu of new blocks. */
  name: string
  icon: string
  /** Gets the block's `data` as its model; loaded when it is first shown. */
  component: () => Promise<Component>
}

const tools = new Map<string, BlockTool>()

/** Adds a kind of block, by the type that documents name it with. */
export function registerBlockTool(type: string, tool: BlockTool): void {
  tools.set(type, tool)
}

export const blockTools: ReadonlyMap<string, BlockTool> = tools
