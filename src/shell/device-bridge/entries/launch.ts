import { storedText } from '@/core/storage'
import { pageOf } from '../links'

// Whoever was signed in when the app was closed goes on, also without a connection; the picker leads to the login.
const first = storedText('sessionOwner').load() ? 'main' : 'server-picker'
// The shell answers every address without an ending, such as "/login", with the page that runs this script.
const page = (location.pathname !== '/' && pageOf(location)) || first
location.replace(`/${page}.html${location.search}${location.hash}`)
