// What the leak checker needs to tell the truth about a program that draws. Linked into sanitized builds only.

// It names leaks by the library that made them. The graphics driver is unloaded before it looks, and what the driver
// keeps on purpose would then be reported as a leak of nobody's. So nothing is ever unloaded.
extern "C" int dlclose(void*) { return 0; }

// It guesses where libraries loaded late keep their thread-local data, and on a wrong guess it reads nowhere and dies.
// Without the guess it finds the same data through the loader.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
