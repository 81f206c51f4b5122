// For browsers that are too old to read the application itself: nothing here is newer than they are.
if (!Array.prototype.toSorted) document.getElementById('tooOld').removeAttribute('hidden');
