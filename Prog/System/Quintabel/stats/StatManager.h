#pragma once

#include "cstl/Singleton.h"
#include "stats/Table.h"
#include "stats/TextModeRenderer.h"

#include <memory>
#include <vector>

namespace stats {

/// Samples variables of the program once a second, and shows them as a table over the game. The game doesn't
/// create it; once `createInstance` has been called, the frame drives it. UI thread only.
///
///     manager.add("Render", std::make_unique<Statistic<int>>("draws", &draws, AllColumns | ResetAfterSample,
///     "%d"));
class StatManager : public cstl::Singleton<StatManager> {
public:
    template <class T>
    using Statistic = stats::Statistic<T>;

    static constexpr size_t maxGroups = 128;
    static constexpr size_t maxStatisticsInGroup = 128;
    static constexpr float samplingSeconds = 1;

    /// The table starts hidden.
    StatManager();

    /// Groups are told apart without regard to case; the nameless one has no heading. Gives the statistic, or
    /// null when there was no room and it has been dropped.
    IStatistic* add(char const* group, std::unique_ptr<IStatistic> statistic);
    /// Destroys the statistic, and its group if that becomes empty.
    void remove(IStatistic const* statistic);
    /// The first statistic that watches the variable, or null.
    IStatistic* find(void const* variable) const;

    // For all statistics.
    void resetSources() { _forEach(&IStatistic::resetSource); }
    void sample() { _forEach(&IStatistic::sample); }
    void clear() { _forEach(&IStatistic::clear); }

    /// Samples, and resets the sources, whenever the interval is over.
    void update(float elapsed);

    /// For a finger that comes down, in fractions of the screen. The top row holds two items: the one in the
    /// left corner shows and hides the table, and the one in the right corner clears the statistics.
    void touch(math::Vector2 const& position);

    void setVisible(bool visible) { _isVisible = visible; }
    bool isVisible() const { return _isVisible; }

    /// Hands out the texts that are on the screen now.
    void layOut(Table::Writer const& writer) const;
    void render();

private:
    struct Group {
        cstl::StringF<64> name;
        std::vector<std::unique_ptr<IStatistic>> statistics;
    };

    void _forEach(void (IStatistic::*operation)());

    std::vector<Group> _groups;
    bool _isVisible = false;
    float _secondsSinceSample = 0;
    TextModeRenderer _screen;
};

} // namespace stats
