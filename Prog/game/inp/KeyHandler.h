#pragma once

#include "game/inp/KeyCombination.h"
#include "game/inp/Manager.h"

#include <array>
#include <vector>

namespace inp {

/// A table of actions that are bound to key combinations, read straight from the devices. A longer
/// combination uses its keys up, so that a shorter one of the same keys doesn't match with it. UI thread
/// only.
class KeyHandler {
public:
    static constexpr uint32_t maxCombinations = 4;

    enum class Mode : int {
        /// The value is the sum of the matching combinations' strengths.
        Analog,
        /// The same for relative keys; others only set `Pressed`.
        Relative,
        /// The value counts the matching combinations.
        Digital,
        /// Counts one when it is pressed, after the delay, and then once in each period.
        Autorepeat,
    };

    enum Flags : uint32_t {
        HasValue = 0x01,
        FromAxis = 0x02,
        FromButton = 0x04,
        Counted = 0x08,
        Pressed = 0x10,
        FromRelativeKey = 0x20,
    };

    struct Binding {
        Mode mode = Mode::Analog;
        /// In milliseconds.
        uint32_t repeatDelay = 0;
        uint32_t repeatPeriod = 0;

        // The outcome of the last update.
        float value = 0;
        uint32_t flags = 0;
    };

    explicit KeyHandler(int bindingCount) : _rows(std::max(bindingCount, 0)) {}

    /// Null outside the count.
    Binding* getBinding(int index) { return _has(index) ? &_rows[index].binding : nullptr; }
    /// False when there is no such binding, it is full, or the combination has no keys.
    bool addCombination(int index, KeyCombination const& combination);
    /// Takes the binding's combinations away.
    void reset(int index);

    void update(Manager const& manager);

private:
    static constexpr int maxKeyCodes = 256;

    /// One device's keys that no combination has used up. Codes beyond them read 0.
    using Keys = std::array<float, maxKeyCodes>;

    struct Slot {
        KeyCombination combination;
        /// For each device, when it repeats next; 0 while it isn't held.
        std::array<uint32_t, Manager::maxDevices> deadlines{};
    };

    struct Row {
        Binding binding;
        cstl::VectorFixArray<Slot, maxCombinations> slots;
    };

    bool _has(int index) const { return index >= 0 && static_cast<size_t>(index) < _rows.size(); }
    void _readDevice(Device const& device, int place);
    static void _match(Binding& binding, Slot& slot, Device const& device, int place, Keys& keys);

    std::vector<Row> _rows;
};

} // namespace inp
