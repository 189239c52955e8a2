#pragma once

#include "font3/FontLibrary.h"

namespace font3 {

/// A source of fonts. It is registered with the library for as long as it lives, and is asked after the
/// providers that were made before it.
class BaseFontProvider : public cstl::ExclusiveBidirectionalList<BaseFontProvider>::Item {
public:
    BaseFontProvider(BaseFontProvider const&) = delete;
    BaseFontProvider& operator=(BaseFontProvider const&) = delete;

    /// A new font in the configuration's pool, or null when the provider has none of that name.
    virtual BaseFont* createFont(char const* name, FontLibrary::Configuration const& configuration) = 0;

protected:
    BaseFontProvider() { _library->_providers.push_back(*this); }
    ~BaseFontProvider() { _library->_providers.erase(*this); }

private:
    crt::ComponentUse<FontLibrary> _library;
};

} // namespace font3
