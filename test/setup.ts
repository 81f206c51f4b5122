document.documentElement.lang = 'he';
document.documentElement.dir = 'rtl';
