// The graphics driver and the X library keep memory until the process ends, and SDL unloads them before the leak
// sanitizer could name them.
extern "C" const char* __asan_default_options() {
  return "detect_leaks=0";
}
