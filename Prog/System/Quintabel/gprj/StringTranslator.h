#pragma once

#include "lang/StringTranslator.h"

namespace gprj {

/// A translator for a message of ordinary length, in the default pool.
class StringTranslator : public cstl::StringTranslator {
public:
    static constexpr unsigned initialCapacity = 512;

    StringTranslator() : cstl::StringTranslator(initialCapacity, mem::defaultPool()) {}
};

} // namespace gprj
