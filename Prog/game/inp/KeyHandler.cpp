/*
 * Turns key states into the value and flags of each binding. `update` clears the last outcome,
 * then reads each active device into an array of its own and tries the combinations on it, the
 * longest first. A match that adds something to its binding sets its keys to 0 in that array,
 * which keeps later combinations from matching with them. Between updates only the slots' repeat
 * deadlines carry over.
 */
#include "game/inp/KeyHandler.h"

#include "ovs/Log.h"
#include "thread/Clock.h"

#include <optional>

namespace inp {
namespace {

constexpr float minKeyValue = 0.0001f;

/// A combination whose keys are all down.
struct Match {
    float strength = 1;
    uint32_t keyFlags = 0;
    bool isPressed = false;
};

/// What a match adds to its binding.
struct Contribution {
    float value;
    uint32_t flags;
};

std::optional<Match> findMatch(KeyCombination const& combination, Device const& device,
                               std::span<float const> keys) {
    Match match;
    for (int const code : combination.codes) {
        // A key that a combination has used up reads 0 and fails here, and so does a negative
        // value.
        if (code < 0 || static_cast<size_t>(code) >= keys.size() || keys[code] < minKeyValue) {
            return std::nullopt;
        }
        // The strengths multiply: keys at 0.5 and 0.6 give 0.3, which matches but doesn't count as
        // pressed at the default threshold of 0.4.
        match.strength *= keys[code];
        match.keyFlags |= device.getKeyFlags(code);
    }
    match.isPressed = match.strength > combination.pressThreshold;
    return match;
}

Contribution analogContribution(Match const& match) {
    // The flags of all the keys are joined, so one axis among them is enough, even beside a
    // button.
    if (match.keyFlags & KeyIsAxis) {
        return {match.strength, KeyHandler::FromAxis};
    }
    return {match.strength, match.keyFlags & KeyIsButton ? KeyHandler::FromButton : KeyHandler::Counted};
}

bool repeats(KeyHandler::Binding const& binding, Match const& match, uint32_t& deadline) {
    if (!match.isPressed) {
        deadline = 0;
        return false;
    }
    uint32_t const now = timer::getMilliseconds();
    // The signed difference stays right when the millisecond counter wraps: with a deadline of
    // 0xFFFFFFF0 and a time of 5 it is 21, so the deadline has passed.
    if (deadline != 0 && static_cast<int32_t>(now - deadline) <= 0) {
        return false;
    }
    // Counted from now, so a long frame causes no burst of repeats. With a delay of 400 and a
    // period of 100, a press at 1000 sets 1400; if the next update after that is at 1410, it
    // counts one and sets 1510.
    deadline = now + (deadline == 0 ? binding.repeatDelay : binding.repeatPeriod);
    return true;
}

std::optional<Contribution> contribution(KeyHandler::Binding& binding, Match const& match,
                                         uint32_t& deadline) {
    using Mode = KeyHandler::Mode;
    constexpr Contribution one{1, KeyHandler::Counted};

    if (binding.mode == Mode::Analog) {
        return analogContribution(match);
    }
    if (binding.mode == Mode::Digital) {
        return one;
    }
    bool const isAutorepeat = binding.mode == Mode::Autorepeat;
    if (isAutorepeat && binding.repeatDelay != 0 && binding.repeatPeriod != 0) {
        return repeats(binding, match, deadline) ? std::optional(one) : std::nullopt;
    }
    if (isAutorepeat) {
        OVS_LOG_WARNING("inp_keyhandler") << "Autorepeat delay time is zero";
    }
    // Relative mode gets here, and so does Autorepeat when its delay or period is 0.
    if (match.keyFlags & KeyIsRelative) {
        return isAutorepeat ? Contribution{match.strength, KeyHandler::Counted} : analogContribution(match);
    }
    if (match.isPressed) {
        binding.flags |= KeyHandler::Pressed;
    }
    return std::nullopt;
}

} // namespace

bool KeyHandler::addCombination(int index, KeyCombination const& combination) {
    return _has(index) && !combination.codes.empty() && _rows[index].slots.push_back({combination});
}

void KeyHandler::reset(int index) {
    if (_has(index)) {
        _rows[index].slots.clear();
    }
}

void KeyHandler::update(Manager const& manager) {
    for (Row& row : _rows) {
        row.binding.value = 0;
        row.binding.flags = 0;
    }
    // The place also indexes the slots' deadlines, which have room for as many devices as the
    // manager can hold.
    for (int place = 0; place < manager.getDeviceCount(); ++place) {
        Device const& device = *manager.getDevice(place);
        if (device.isActive() && hasCombinations(device.getType())) {
            _readDevice(device, place);
        }
    }
}

void KeyHandler::_readDevice(Device const& device, int place) {
    Keys keys;
    for (int code = 0; code < maxKeyCodes; ++code) {
        keys[code] = device.readKey(code);
    }
    // Among combinations of the same length the earlier binding goes first, and takes the keys
    // that they share.
    for (uint32_t keyCount = KeyCombination::maxKeys; keyCount > 0; --keyCount) {
        for (Row& row : _rows) {
            for (Slot& slot : row.slots) {
                KeyCombination const& combination = slot.combination;
                if (combination.codes.size() == keyCount && combination.type == device.getType() &&
                    (!combination.device || combination.device == &device)) {
                    _match(row.binding, slot, device, place, keys);
                }
            }
        }
    }
}

void KeyHandler::_match(Binding& binding, Slot& slot, Device const& device, int place, Keys& keys) {
    std::optional<Match> const match = findMatch(slot.combination, device, keys);
    if (!match) {
        // Else the next press would go on repeating, or wait for the old deadline.
        slot.deadlines[place] = 0;
        return;
    }
    std::optional<Contribution> const added = contribution(binding, *match, slot.deadlines[place]);
    if (!added) {
        return;
    }
    binding.value += added->value;
    // The source flags add up over all contributions, but `FromRelativeKey` tells only of the
    // latest one.
    binding.flags = (binding.flags & ~FromRelativeKey) | added->flags | HasValue | Pressed;
    if (match->keyFlags & KeyIsRelative) {
        binding.flags |= FromRelativeKey;
    }
    for (int const code : slot.combination.codes) {
        keys[code] = 0;
    }
}

} // namespace inp
