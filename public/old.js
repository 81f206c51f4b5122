// For browsers that are too old to read the application itself: nothing here is newer than they are. The condition is
// the newest thing that the application uses.
if (!window.Promise || !Promise.withResolvers) document.getElementById('tooOld').removeAttribute('hidden');
