import { babelParse, parse, walk } from 'vue/compiler-sfc'
import type { Mention, NameKind } from './mentions.ts'

/** As much of a syntax tree's node, of script or template, as is read here. */
// oxlint-disable-next-line typescript/no-explicit-any
type Node = Record<string, any>

/** Functions and methods that take a name, with the argument's position: a new one needs a line. Only literals are seen. */
const calls: Record<string, [NameKind, number]> = {
  go: ['state', 0],
  openNewRecord: ['state', 0],
  href: ['state', 0],
  'stateService.target': ['state', 0],
  'state.includes': ['state', 0],
  'useState().includes': ['state', 0],
  'navigation.go': ['state', 0],
  companyPage: ['state', 0],
  followUpButton: ['state', 1],
  '.addRoot': ['state', 1],
  '.addRootItem': ['state', 1],
  '.addCustomItem': ['state', 1],
  '.addEntityName': ['state', 1],
  '.addCompanyList': ['state', 2],
  '.addCompanyRefItem': ['state', 2],
  'labelService.label': ['label', 0],
  namedLabel: ['label', 0],
  '.Renderer': ['renderer', 0],
  column: ['renderer', 2],
}

/** Fields of objects and props of components that hold a name. */
const fields: Record<string, NameKind> = {
  sref: 'state',
  redirectTo: 'state',
  entering: 'state',
  stateName: 'state',
  listState: 'state',
  editState: 'state',
  filter: 'label',
  filterName: 'label',
  stateFilter: 'label',
  stateLabels: 'label',
  tulanRenderer: 'renderer',
  'ui-sref.to': 'state',
  'tulan-renderer.kind': 'renderer',
}

/** A field named `state` mostly holds a record's state, such as "Open"; a router's is in lower case. */
const routerState = /^[a-z][a-z-]*(\.[\w-]+)*$/

/** Props with the coded values that a field's `filter` names. */
const choices = /^(button-items|list)$/
/** Lists of coded values, such as `export const vehicleTypes = ['BUS', 'CAR']`. */
const exportedList = /^export const (\w+)[^=\n]* = (\[(?:\s*'[^'\n]*',?)+\s*\])/gm

const treeOf = (code: string): Node => babelParse(code, { sourceType: 'module', plugins: ['typescript'] })

/** The lists that components may import, by their names. */
export const listsIn = (content: string): [string, Node][] =>
  [...content.matchAll(exportedList)].map(([, name, list]) => [
    name!,
    treeOf(list!).program.body[0].expression,
  ])

const camelCase = (name: string) => name.replace(/-(\w)/g, (_, letter: string) => letter.toUpperCase())

/** The texts that an expression may come to, as far as it spells them out. */
function textsOf(node: Node | null | undefined, constants: Map<string, Node>): Node[] {
  const of = (...nodes: Node[]) => nodes.flatMap((one) => textsOf(one, constants))
  switch (node?.type) {
    case 'StringLiteral':
      return [node]
    case 'ConditionalExpression':
      return of(node.consequent, node.alternate)
    case 'LogicalExpression':
      return of(node.left, node.right)
    case 'ArrayExpression':
      return of(...node.elements)
    case 'TSAsExpression':
      return of(node.expression)
    case 'Identifier': {
      const others = new Map(constants)
      others.delete(node.name)
      return textsOf(constants.get(node.name), others)
    }
    case 'ArrowFunctionExpression':
    case 'ObjectMethod':
      return node.body.type === 'BlockStatement' ? of(...returnedBy(node.body)) : of(node.body)
    default:
      return []
  }
}

function visit(tree: Node, enter: (node: Node) => void): void {
  walk(tree, { enter })
}

function returnedBy(body: Node): Node[] {
  const values: Node[] = []
  visit(body, (node) => node.type === 'ReturnStatement' && values.push(node.argument))
  return values
}

function callOf({ type, name, object, property }: Node): [NameKind, number] | undefined {
  if (type === 'Identifier') return Object.hasOwn(calls, name) ? calls[name] : undefined
  const owner = object?.name ?? `${object?.callee?.name}()`
  return calls[`${owner}.${property?.name}`] ?? calls[`.${property?.name}`]
}

const fieldKind = (name: string) => (Object.hasOwn(fields, name) ? fields[name] : undefined)

/**
 * The states, labels and renderers that a source file names in its calls, fields and templates.
 *
 * @example
 * namesInCode('a.ts', "go('zones')") // [{ kind: 'state', name: 'zones', where: 'a.ts:1' }]
 */
export function namesInCode(
  file: string,
  content: string,
  lists: ReadonlyMap<string, Node> = new Map(),
): Mention[] {
  const mentions: Mention[] = []
  const constants = new Map<string, Node>()
  const add = (kind: NameKind, text: string, line: number, params?: string[], codes?: string[]) => {
    const name = text.replace(/\(.*|\.\*+$/s, '').trim()
    // "." and "^" are the state that is shown and its parent.
    if (/^\w/.test(name)) mentions.push({ kind, name, where: `${file}:${line}`, params, codes })
  }
  const paramsIn = (given?: Node): string[] | undefined =>
    given?.properties?.flatMap((field: Node) => (!field.computed && field.key?.name) || [])
  const addAll = (kind: NameKind, value: Node, firstLine: number, given?: Node, form = /./) => {
    const params = paramsIn(given)
    for (const text of textsOf(value, constants))
      if (form.test(text.value)) add(kind, text.value, firstLine + text.loc.start.line - 1, params)
  }

  function readScript(tree: Node, firstLine: number): void {
    visit(tree, (node) => {
      if (node.type === 'VariableDeclarator' && node.init) constants.set(node.id.name, node.init)
      const call = node.type === 'CallExpression' && callOf(node.callee)
      if (call) addAll(call[0], node.arguments[call[1]], firstLine, node.arguments[call[1] + 1])
      if (node.type !== 'ObjectExpression') return
      const params = node.properties.find(({ key }: Node) => /^(params|srefOpts)$/.test(key?.name))?.value
      for (const field of node.properties) {
        const name = field.key?.name
        const kind = fieldKind(name)
        if (kind) addAll(kind, field.value ?? field, firstLine, name === 'sref' ? params : undefined)
        else if (name === 'state' && /(features|shell(?!\/device-bridge))\//.test(file))
          addAll('state', field.value, firstLine, params, routerState)
      }
    })
  }

  const codeOf = (exp: Node): Node => exp.ast ?? { type: 'Identifier', name: exp.content }

  function readTemplate({ tag, props = [], children = [], content: interpolation }: Node): void {
    if (interpolation?.ast) readScript(interpolation.ast, interpolation.loc.start.line)
    const given = (name: RegExp): Node | undefined =>
      props.find(({ arg }: Node) => name.test(arg?.content))?.exp
    const params = tag === 'ui-sref' ? given(/^params$/)?.ast : undefined
    const offered = given(choices)
    const codes =
      offered && textsOf(codeOf(offered), new Map([...lists, ...constants])).map(({ value }) => value)
    for (const { name, value, arg, exp, loc } of props) {
      const prop = camelCase(arg?.content ?? name)
      const kind = fieldKind(`${tag}.${prop}`) ?? fieldKind(prop)
      if (kind && value) add(kind, value.content, loc.start.line, paramsIn(params), codes)
      if (kind && exp) addAll(kind, codeOf(exp), loc.start.line, params)
      if (exp?.ast) readScript(exp.ast, exp.loc.start.line)
    }
    for (const child of children) readTemplate(child)
  }

  if (file.endsWith('.vue')) {
    const { script, scriptSetup, template } = parse(content, { sourceMap: false }).descriptor
    for (const block of [script, scriptSetup])
      if (block) readScript(treeOf(block.content), block.loc.start.line)
    if (template?.ast) readTemplate(template.ast)
  } else readScript(treeOf(content), 1)
  return mentions
}
