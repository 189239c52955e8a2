// What the sanitizers must overlook in the libraries that the platform loads.

#ifdef __SANITIZE_ADDRESS__
/// Fontconfig links its settings by offsets, which the leak check cannot follow. SDL leaves its D-Bus state
/// behind.
extern "C" char const* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:libdbus\n";
}

extern "C" char const* __lsan_default_options() {
    return "print_suppressions=0";
}
#endif
