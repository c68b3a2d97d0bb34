// The desktop signing application embeds a browser that the main page must not run in.
if (navigator.userAgent.includes('JavaFX')) location.replace('/velsignreject')
