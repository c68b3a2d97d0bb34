// A double-click on the build number opens the change log.
document.addEventListener('DOMContentLoaded', function () {
  document.addEventListener('dblclick', function (event) {
    if (event.target.closest('#buildNumberSpan')) location.assign('./CHANGELOG')
  })
})
