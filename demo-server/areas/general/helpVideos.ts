/*
 * Answers any sample video address with one fixed page, on which a bar grows along the lower edge
 * for 60 seconds and then starts over.
 */
import { defineArea } from '../../areas.ts'

/** In place of what a video platform shows in its frames. */
const player = `<!doctype html>
<meta charset="utf-8">
<title>Sample video</title>
<style>
  body { display: grid; height: 100vh; margin: 0; place-content: center; background: #1c252e; color: #fff;
    font: 15px system-ui; }
  body::after { position: fixed; inset: auto 0 0; height: 4px; background: #4fb3c9; content: "";
    transform-origin: left; animation: play 60s linear infinite; }
  @keyframes play { from { transform: scaleX(0) } }
</style>
<p>Örnek video · Sample video</p>`

export default defineArea({
  routes(app) {
    // The id is ignored, so no id is ever reported as missing.
    app.get('/sample-video/:id', (c) => c.html(player))
  },
})
