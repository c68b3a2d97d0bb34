import type * as TypeScript from 'typescript'

export const forgottenPromise = 1
const frozenValue = 2
const unknownWord = 3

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

  /** What a composable gave, directly or by the name that it has here. */
  function isOfComposable(node: TypeScript.Node | undefined): boolean {
    if (!node) return false
    if (ts.isCallExpression(node)) return /^use[A-Z]/.test(node.expression.getText(file))
    const declaration = ts.isIdentifier(node) && checker.getSymbolAtLocation(node)?.valueDeclaration
    return (
      !!declaration &&
      declaration.getSourceFile() === file &&
      ts.isVariableDeclaration(declaration) &&
      isOfComposable(declaration.initializer)
    )
  }

  /** Something that is read anew each time: a getter, a `readonly` of an interface, a ref inside `reactive()`. */
  function isLive(property: TypeScript.Symbol | undefined): boolean {
    const declaration = property?.valueDeclaration ?? property?.declarations?.[0]
    if (!declaration) return false
    if (ts.isGetAccessor(declaration)) return true
    if (ts.isPropertySignature(declaration))
      return !!(ts.getCombinedModifierFlags(declaration) & ts.ModifierFlags.Readonly)
    return !!checker.getPropertyOfType(checker.getTypeAtLocation(declaration), 'value')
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
      .filter(({ name, valueDeclaration: written }) => {
        const isOfObject =
          written && (ts.isPropertyAssignment(written) || ts.isShorthandPropertyAssignment(written))
        return (
          isOfObject &&
          written.parent !== node &&
          !queries.some((query) => checker.getPropertyOfType(query, name))
        )
      })
  }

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
          node,
          forgottenPromise,
          'Nobody waits for this promise: write await, or void if that is meant.',
        )
    }
    if (ts.isCallExpression(node))
      for (const argument of node.arguments)
        for (const { name } of unknownWords(argument))
          report(argument, unknownWord, `No query knows the word "${name}".`)
    if (
      !inCallback &&
      ts.isVariableDeclaration(node) &&
      ts.isObjectBindingPattern(node.name) &&
      isOfComposable(node.initializer)
    ) {
      const source = checker.getTypeAtLocation(node.initializer!)
      for (const element of node.name.elements) {
        const name = (element.propertyName ?? element.name).getText(file)
        if (
          !element.dotDotDotToken &&
          isPlain(checker.getTypeAtLocation(element.name)) &&
          isLive(checker.getPropertyOfType(source, name))
        )
          report(
            element,
            frozenValue,
            `Taken out like this, "${name}" stays as it is now: leave it in its object.`,
          )
      }
    }
    ts.forEachChild(node, (child) => visit(child, inCallback || isCallback(node)))
  }
  visit(file, false)
  return found
}
