// The shell answers every address without an ending, such as "/login", with the page that runs this script.
import { pageOf } from '../links'

const page = (location.pathname !== '/' && pageOf(location)) || 'server-picker'
location.replace(`/${page}.html${location.search}${location.hash}`)
