#pragma once

#include "platform/base/String.h"

namespace Tizen::Base {

// Decimal text, whatever the locale. `Parse` wants the whole text to be the number and leaves `value` alone
// when it answers `InvalidFormat`.

struct Integer {
    static result Parse(String const& text, int& value);
    static result Parse(String const& text, int radix, int& value);
    static String ToString(int value);
};

struct Double {
    static result Parse(String const& text, double& value);
    /// The shortest text that reads back as `value`.
    static String ToString(double value);
};

namespace Utility {

struct Math {
    static void Srand(unsigned seed);
    /// Never negative. UI thread only.
    static int Rand();
    /// Halves go away from zero.
    static double Round(double value);
};

} // namespace Utility
} // namespace Tizen::Base
