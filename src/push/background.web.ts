// A browser tells of calls and messages only while the page lives.
export {}
