/** When the page, the application and its first screen began and ended to be made, in milliseconds since 1970. */
export const startTimes = {
  pageStart: performance.timeOrigin,
  pageEnd: 0,
  applicationStart: 0,
  applicationEnd: 0,
  viewportStart: 0,
  viewportEnd: 0,
};
