// The leak checker names leaks by the library that made them. The graphics driver is unloaded before it looks, and what
// the driver keeps on purpose would then be reported as a leak of nobody's. So nothing is ever unloaded.
extern "C" int dlclose(void*) { return 0; }
