// What the sanitizers must overlook in the libraries that the platform loads.

#ifdef __SANITIZE_ADDRESS__
/// Following the thread-local storage of loaded libraries, the leak check crashes on blocks that begin where
/// it doesn't expect them.
extern "C" char const* __asan_default_options() {
    return "intercept_tls_get_addr=0";
}

/// Fontconfig links its settings by offsets, which the leak check cannot follow. SDL leaves its D-Bus state
/// behind.
extern "C" char const* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:libdbus\n";
}

extern "C" char const* __lsan_default_options() {
    return "print_suppressions=0";
}
#endif

#ifdef __SANITIZE_THREAD__
/// OpenAL hands source settings to its mixer through atomics, and the software GL guards what its contexts
/// share by locks of its own. The race check doesn't see either in a library that was built without it. And
/// Xlib unlocks a connection that is lost once more than it locks it.
extern "C" char const* __tsan_default_suppressions() {
    return "called_from_lib:libopenal.so.1\n"
           "race:swrast_dri.so\n"
           "mutex:libX11.so.6\n";
}
#endif
