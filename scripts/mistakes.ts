import type * as TypeScript from 'typescript'

const forgottenPromise = 1
const frozenValue = 2
const unknownWord = 3
const leftRunning = 4

/**
 * Mistakes that compile and then go wrong quietly. The compiler is given, because components are read with one
 * of their own.
 */
export function mistakesIn(
  ts: typeof TypeScript,
  checker: TypeScript.TypeChecker,
  file: TypeScript.SourceFile,
): TypeScript.DiagnosticWithLocation[] {
  const found: TypeScript.DiagnosticWithLocation[] = []
  const report = (node: TypeScript.Node, code: number, messageText: string) =>
    found.push({
      category: ts.DiagnosticCategory.Error,
      code,
      file,
      start: node.getStart(file),
      length: node.getWidth(file),
      messageText,
    })

  /** The compiler sees `save()` of a template as `__VLS_unwrap(save, …)[0]()`, and tells only of what is written. */
  const firstName = (node: TypeScript.Node): TypeScript.Node | undefined =>
    ts.isIdentifier(node) && !node.text.startsWith('__VLS') ? node : ts.forEachChild(node, firstName)

  const isPromise = (type: TypeScript.Type): boolean =>
    type.isUnion() ? type.types.some(isPromise) : !!checker.getPropertyOfType(type, 'then')

  const isHandled = (node: TypeScript.Expression) => {
    if (!ts.isCallExpression(node) || !ts.isPropertyAccessExpression(node.expression)) return false
    const method = node.expression.name.text
    return (
      (method === 'catch' && node.arguments.length > 0) || (method === 'then' && node.arguments.length > 1)
    )
  }
  const isAssignment = (node: TypeScript.Expression) =>
    ts.isBinaryExpression(node) &&
    node.operatorToken.kind >= ts.SyntaxKind.FirstAssignment &&
    node.operatorToken.kind <= ts.SyntaxKind.LastAssignment

  const plainValue =
    ts.TypeFlags.StringLike |
    ts.TypeFlags.NumberLike |
    ts.TypeFlags.BooleanLike |
    ts.TypeFlags.Undefined |
    ts.TypeFlags.Null
  const isPlain = (type: TypeScript.Type): boolean =>
    type.isUnion() ? type.types.every(isPlain) : !!(type.flags & plainValue)

  const bare = (node: TypeScript.Expression): TypeScript.Expression =>
    ts.isParenthesizedExpression(node) || ts.isNonNullExpression(node) || ts.isAsExpression(node)
      ? bare(node.expression)
      : node

  const reactiveMaker = /^(shallowR|r)eactive$/
  const propsMaker = /^(defineProps|withDefaults)$/

  /** The function whose result this is, directly or by the name that it has here. */
  function makerOf(node: TypeScript.Expression | undefined): string {
    const source = node && bare(node)
    if (!source) return ''
    if (ts.isCallExpression(source)) return source.expression.getText(file)
    const declaration = ts.isIdentifier(source) && checker.getSymbolAtLocation(source)?.valueDeclaration
    return declaration && declaration.getSourceFile() === file && ts.isVariableDeclaration(declaration)
      ? makerOf(declaration.initializer)
      : ''
  }

  /** Read anew each time: a getter, a `readonly` of an interface, what stands in `reactive()`. */
  function isLive(property: TypeScript.Symbol | undefined): boolean {
    const declaration = property?.valueDeclaration ?? property?.declarations?.[0]
    if (!declaration) return false
    if (ts.isGetAccessor(declaration)) return true
    if (ts.isPropertySignature(declaration))
      return !!(ts.getCombinedModifierFlags(declaration) & ts.ModifierFlags.Readonly)
    const owner = declaration.parent.parent
    return (
      (ts.isCallExpression(owner) && reactiveMaker.test(owner.expression.getText())) ||
      !!checker.getPropertyOfType(checker.getTypeAtLocation(declaration), 'value')
    )
  }

  /** What would stay as it is now if it were taken out of its object. */
  function isFrozen(element: TypeScript.BindingElement, source: TypeScript.Expression, maker: string) {
    const type = checker.getTypeAtLocation(source)
    const name = (element.propertyName ?? element.name).getText(file)
    // An answer takes the place of the one before.
    if (type.symbol?.name === 'Read') return name !== 'reload'
    if (element.dotDotDotToken || !isPlain(checker.getTypeAtLocation(element.name))) return false
    return (
      reactiveMaker.test(maker) || propsMaker.test(maker) || isLive(checker.getPropertyOfType(type, name))
    )
  }

  const partsOf = (type: TypeScript.Type) => (type.isUnion() ? type.types : [type])

  /**
   * Words that an object gives to a query, though no query knows them. The compiler sees them only where the object
   * is written on the spot.
   */
  function unknownWords(node: TypeScript.Expression): TypeScript.Symbol[] {
    const wanted = checker.getContextualType(node)
    const queries = wanted ? partsOf(wanted) : []
    if (!queries.some((type) => type.symbol?.name === 'EntityQuery')) return []
    return partsOf(checker.getTypeAtLocation(node))
      .flatMap((type) => type.getProperties())
      .filter(({ name, valueDeclaration, declarations }) => {
        const written = valueDeclaration ?? declarations?.[0]
        const isOfObject =
          written && (ts.isPropertyAssignment(written) || ts.isShorthandPropertyAssignment(written))
        return (
          isOfObject &&
          written.parent !== bare(node) &&
          !queries.some((query) => checker.getPropertyOfType(query, name))
        )
      })
  }

  /** Those that the compiler takes as they come, because they aren't written on the spot. */
  function queriesGivenBy(node: TypeScript.Node): readonly TypeScript.Expression[] {
    if (ts.isCallExpression(node)) return node.arguments
    return ts.isPropertyAssignment(node) && /query$/i.test(node.name.getText(file)) ? [node.initializer] : []
  }

  const isComponent = file.fileName.endsWith('.vue')
  const isCallback = (node: TypeScript.Node) => {
    if (!ts.isFunctionLike(node)) return false
    const { name } = node as { name?: TypeScript.Node }
    const ownName = name ?? (ts.isVariableDeclaration(node.parent) ? node.parent.name : undefined)
    return !/^use[A-Z]/.test(ownName?.getText(file) ?? '')
  }

  function visit(node: TypeScript.Node, inCallback: boolean): void {
    if (ts.isExpressionStatement(node)) {
      const { expression } = node
      if (
        !isAssignment(expression) &&
        !isHandled(expression) &&
        isPromise(checker.getTypeAtLocation(expression))
      )
        report(
          firstName(node) ?? node,
          forgottenPromise,
          'Nobody waits for this promise: write await, or void if that is meant.',
        )
    }
    const isStarted = ts.isExpressionStatement(node) && !inCallback && (isComponent || node.parent !== file)
    if (isStarted && /^(window\.)?(events\.on|setInterval)\(/.test(node.getText(file)))
      report(node, leftRunning, 'This goes on after its screen has gone: end it in onScopeDispose().')
    for (const query of queriesGivenBy(node))
      for (const { name } of unknownWords(query))
        report(query, unknownWord, `No query knows the word "${name}".`)
    if (!inCallback && ts.isVariableDeclaration(node) && ts.isObjectBindingPattern(node.name)) {
      const source = node.initializer!
      const maker = makerOf(source)
      // Props that are taken out of `defineProps()` at once follow their host. The compiler sees those as `__VLS_props`.
      const isReactive =
        /^use[A-Z]/.test(maker) ||
        reactiveMaker.test(maker) ||
        (propsMaker.test(maker) && !/^(__VLS|defineProps|withDefaults)/.test(source.getText(file)))
      for (const element of isReactive ? node.name.elements : [])
        if (isFrozen(element, source, maker))
          report(
            element,
            frozenValue,
            `Taken out like this, "${element.name.getText(file)}" stays as it is now: leave it in its object.`,
          )
        else if (node.parent.flags & ts.NodeFlags.Let)
          report(
            element,
            frozenValue,
            'Another value here changes nothing in the object: change what is in it.',
          )
    }
    ts.forEachChild(node, (child) => visit(child, inCallback || isCallback(node)))
  }
  visit(file, false)
  return found
}
