#pragma once

#include "luax/Table.h"

namespace ap {

/// A script's object whose methods receive events. It may be empty, and may lack any of the methods.
///
/// Call through a copy, since a method may register another listener.
class Listener : public luax::Table {
public:
    using Table::Table;

    /// False for a null name.
    bool handles(char const* event) const { return get(event).isValid(); }
};

} // namespace ap
