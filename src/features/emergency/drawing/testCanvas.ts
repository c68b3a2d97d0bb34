/** Lets canvases be made where nothing can draw on them. */
export function stubCanvas(): void {
  const context = new Proxy(
    {
      canvas: document.createElement('canvas'),
      measureText: (text: string) => ({ width: text.length * 10 }),
    } as Record<string | symbol, unknown>,
    { get: (known, name) => known[name] ?? (() => undefined) },
  )
  HTMLCanvasElement.prototype.getContext = (() => context) as never
}
