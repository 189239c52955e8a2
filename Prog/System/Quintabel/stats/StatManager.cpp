/*
 * Keeps named groups of statistics, samples them at intervals and draws them as a table of text.
 * `update` drives the sampling and `touch` the two items in the top row. `render` passes the texts
 * from `layOut` to the text renderer, between its `begin` and `end`.
 */
#include "stats/StatManager.h"

#include "str/CString.h"

#include <algorithm>

namespace stats {
namespace {

// The table with its margins.
constexpr int screenColumns = Table::width + 2 * Table::left;
// The grid is 100 by 42 cells, which `TouchItem` uses to turn fractions of the screen into cells.
constexpr int screenRows = Table::height + 2 * Table::top;

/// A text in the top row that answers to a finger.
struct TouchItem {
    /// One row is too thin for a finger.
    static constexpr float touchRows = 3;

    // For the clear item, at column 93 and 7 characters long, x = 0.95 gives cell 2 and is a hit;
    // y has to be below 3/42.
    bool contains(math::Vector2 const& position) const {
        float const cells = position.x * screenColumns - static_cast<float>(column);
        return cells >= 0 && cells < static_cast<float>(text.size()) && position.y * screenRows < touchRows;
    }

    void layOut(Table::Writer const& writer) const { writer(column, 0, text, gfx::opaqueWhite); }

    std::string_view text;
    int column;
};

constexpr std::string_view clearText = "[clear]";
constexpr TouchItem toggleItem{"[stats]", 0};
constexpr TouchItem clearItem{clearText, screenColumns - static_cast<int>(clearText.size())};

} // namespace

StatManager::StatManager() : _screen(screenColumns, screenRows) {}

IStatistic* StatManager::add(char const* groupName, std::unique_ptr<IStatistic> statistic) {
    if (!statistic) {
        return nullptr;
    }
    // Converted first, so that names are compared in the form in which they are stored.
    decltype(Group::name) const name(groupName);
    auto group = std::ranges::find_if(
        _groups, [&](Group const& known) { return str::equalsI(known.name.c_str(), name.c_str()); });
    if (group == _groups.end()) {
        if (_groups.size() == maxGroups) {
            return nullptr;
        }
        group = _groups.insert(group, {name, {}});
    }
    // A group that was just inserted is empty and passes this test, so a refusal never leaves an
    // empty group behind.
    if (group->statistics.size() == maxStatisticsInGroup) {
        return nullptr;
    }
    // The address stays good while the vectors grow, since the statistic has its own allocation;
    // it ends with `remove`.
    return group->statistics.emplace_back(std::move(statistic)).get();
}

void StatManager::remove(IStatistic const* statistic) {
    for (Group& group : _groups) {
        std::erase_if(group.statistics, [=](auto const& member) { return member.get() == statistic; });
    }
    // An emptied group would otherwise keep its heading in the table and count towards
    // `maxGroups`.
    std::erase_if(_groups, [](Group const& group) { return group.statistics.empty(); });
}

IStatistic* StatManager::find(void const* variable) const {
    for (Group const& group : _groups) {
        for (auto const& statistic : group.statistics) {
            if (statistic->watches(variable)) {
                return statistic.get();
            }
        }
    }
    return nullptr;
}

void StatManager::_forEach(void (IStatistic::*operation)()) {
    for (Group const& group : _groups) {
        for (auto const& statistic : group.statistics) {
            // `std::invoke` dereferences the `unique_ptr` itself, and the call is virtual.
            std::invoke(operation, statistic);
        }
    }
}

void StatManager::update(float elapsed) {
    _secondsSinceSample += elapsed;
    if (_secondsSinceSample >= samplingSeconds) {
        // The excess is dropped: with frames of 0.4 s, a sample is taken after 1.2 s and the count
        // starts again from 0. Sampling has to come before the reset, or the counters would be
        // read as 0.
        _secondsSinceSample = 0;
        sample();
        resetSources();
    }
}

void StatManager::touch(math::Vector2 const& position) {
    if (toggleItem.contains(position)) {
        // The clear item answers only while the table is shown, as `layOut` doesn't draw it
        // otherwise.
        _isVisible = !_isVisible;
    } else if (_isVisible && clearItem.contains(position)) {
        clear();
    }
}

void StatManager::layOut(Table::Writer const& writer) const {
    toggleItem.layOut(writer);
    if (!_isVisible) {
        return;
    }
    clearItem.layOut(writer);

    Table table(writer);
    table.addFrameLine();
    table.addHeader();
    for (Group const& group : _groups) {
        if (!group.name.empty()) {
            table.addGroupName(group.name.c_str());
        }
        for (auto const& statistic : group.statistics) {
            table.addStatistic(*statistic);
        }
    }
    table.addFrameLine();
}

void StatManager::render() {
    _screen.begin();
    layOut([this](int column, int row, std::string_view text, gfx::Argb color) {
        // The table grows with its statistics and has no limit of its own, so rows below the grid
        // are cut off here.
        if (row < screenRows) {
            _screen.draw(column, row, text, color);
        }
    });
    _screen.end();
}

} // namespace stats
