// Sign-up requests for a form of the public web site, which loads this script:
// <script src=".../CreateNewAccountService.js" data-server="https://..."></script>
;(function () {
  // currentScript is set only while the script first runs; in the functions below, called later,
  // it would be null.
  var script = document.currentScript
  var server = (script && script.dataset.server) || 'https://app.tasmolinde.example'
  // Trailing slashes are cut, so a server given with or without one yields the same base.
  var base = server.replace(/\/+$/, '') + '/rest/tulan/demo/'

  window.retrieveDefaultCountry = async function () {
    var answer = await fetch(base + 'default-country/' + encodeURIComponent(navigator.language.slice(0, 2)), {
      credentials: 'include',
    })
    var body = await answer.text()
    // An empty answer means no default country; JSON.parse would throw on it.
    return body ? JSON.parse(body) : undefined
  }

  window.createNewAccount = async function (organisation, country, givenName, surname, email, password) {
    var managingOrganization = {
      _class: 'com.halvestor.tulan.model.managingentity.ManagingSelfOrganization',
      name: organisation,
      defaultUserRole: { _id: 'DEFAULT_USER_MANAGED_MANENT', name: 'Default User', type: '.ManagingUser' },
    }
    if (country && country._id) managingOrganization.countryOfOriginId = country._id.toLowerCase()
    // en-GB gives the code GB; with tr-TR the field is left out.
    if (navigator.language.toLowerCase().includes('en-'))
      managingOrganization.countryAlphaCode = navigator.language.split('-')[1]

    // Without a Content-Type header a string body goes out as text/plain, which spares a request
    // to another site the preflight.
    var answer = await fetch(base + 'create-managing-entity', {
      method: 'POST',
      credentials: 'include',
      body: JSON.stringify({
        managingOrganization: managingOrganization,
        createJobsForAllUsers: true,
        assignApplicableRolesToAllUsers: true,
        companyStubs: [{ name: organisation }],
        userStubs: [{ name: givenName, surname: surname, email: email, password: password }],
      }),
    })
    var body = await answer.text()
    // An empty body counts as a failure too, even with status 200. What is thrown is a plain
    // string, without message or stack.
    if (!answer.ok || !body) throw 'Failed'
    return body
  }

  window.createTildaSubmission = async function (organisation, givenName, surname, email, password) {
    try {
      // If the lookup fails, country is undefined and the sign-up goes on without
      // countryOfOriginId.
      var country = await window.retrieveDefaultCountry().catch(function () {})
      await window.createNewAccount(organisation, country, givenName, surname, email, password)
    } catch {
      // The form that calls this shows no outcome.
    }
  }
})()
