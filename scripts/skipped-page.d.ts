// Stands in for the lazily loaded pages that a scoped type check doesn't read.
// oxlint-disable-next-line typescript/no-explicit-any
declare const page: any
export default page
