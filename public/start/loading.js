// Fills the splash, in the browser's language, while the page is still being read.
;(function () {
  var turkish = /tr/i.test(navigator.language)
  document.getElementById('loading').textContent = turkish ? 'Sistem yüklenmektedir.' : 'Loading application.'
  document.getElementById('pleaseWait').textContent = turkish ? 'Lütfen bekleyiniz.' : 'Please wait...'
})()
