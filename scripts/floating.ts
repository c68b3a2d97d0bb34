/*
 * Walks one file's tree and makes an error of each expression statement whose type has a `then`,
 * unless the statement assigns the value or handles its failure.
 */
import type * as TypeScript from 'typescript'

export const forgottenPromise = 1

/**
 * Statements that start something and don't wait for it: a forgotten `await`. `void` says that it is meant.
 * The compiler is given, because components are read with one of their own.
 */
export function floatingPromises(
  ts: typeof TypeScript,
  checker: TypeScript.TypeChecker,
  file: TypeScript.SourceFile,
): TypeScript.DiagnosticWithLocation[] {
  // One promise among the members of a union is enough, as in `false | Promise<void>`. `await
  // save()` and `void save()` have no `then` in their types, so they need no case of their own.
  const isPromise = (type: TypeScript.Type): boolean =>
    type.isUnion() ? type.types.some(isPromise) : !!checker.getPropertyOfType(type, 'then')

  // It is the handler for a failure that counts: `then(draw, draw)` passes with its two arguments,
  // while `then(draw)` and `finally(draw)` don't.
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

  const found: TypeScript.DiagnosticWithLocation[] = []
  function visit(node: TypeScript.Node): void {
    if (
      ts.isExpressionStatement(node) &&
      !isAssignment(node.expression) &&
      !isHandled(node.expression) &&
      isPromise(checker.getTypeAtLocation(node.expression))
    )
      found.push({
        category: ts.DiagnosticCategory.Error,
        code: forgottenPromise,
        file,
        start: node.getStart(file),
        length: node.getWidth(file),
        messageText: 'Nobody waits for this promise: write await, or void if that is meant.',
      })
    // `forEachChild` stops at the first truthy result, so `visit` must return nothing.
    ts.forEachChild(node, visit)
  }
  visit(file)
  return found
}
