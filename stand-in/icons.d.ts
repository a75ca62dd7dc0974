declare module '@lucide/vue/dist/esm/icons/*.mjs' {
  export const __iconData: { node: [tag: string, attributes: Record<string, string>][] }
}
