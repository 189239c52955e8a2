#pragma once

#include "cstl/VectorFixArray.h"
#include "game/ui/InputCodes.h"

#include <optional>
#include <span>

namespace ui::input {

/// The real devices that one virtual device reads, each once.
class VirtualDeviceMap {
public:
    static constexpr uint32_t capacity = 8;

    void clear() { _ids.clear(); }

    /// Ignores `RealDeviceId_None`, and what doesn't fit.
    void add(uint32_t realDevice) {
        if (realDevice != RealDeviceId_None && !has(realDevice)) {
            _ids.push_back(realDevice);
        }
    }

    /// The last one takes its place.
    void del(uint32_t realDevice) {
        if (uint32_t* const found = std::ranges::find(_ids, realDevice); found != _ids.end()) {
            _ids.eraseUnordered(found);
        }
    }

    bool has(uint32_t realDevice) const { return std::ranges::find(_ids, realDevice) != _ids.end(); }
    uint32_t size() const { return _ids.size(); }
    std::span<uint32_t const> ids() const { return {_ids.data(), _ids.size()}; }

    /// Empty outside the size.
    std::optional<uint32_t> item(int index) const {
        return static_cast<uint32_t>(index) < size() ? std::optional(_ids[index]) : std::nullopt;
    }

    void swapWith(VirtualDeviceMap& other) { std::swap(_ids, other._ids); }

private:
    cstl::VectorFixArray<uint32_t, capacity> _ids;
};

} // namespace ui::input
