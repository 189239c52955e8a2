#pragma once

#include <string>

namespace luax {
class Table;
}

namespace analytics {

/// Takes the scripts' events for statistics. This platform has no back-end, so each becomes a line of the
/// log, whether or not the component runs. UI thread only.
class Manager {
public:
    struct Configuration {
        /// For the back-end.
        std::string text;
    };

    /// The component's life; each `init` needs its `term`.
    static void configure(Configuration const& configuration);
    static void init();
    static void term();

    /// Never null.
    static Manager* instance();

    void logEvent(char const* name);
    /// Keys and values are cut to 63 bytes.
    void logEventWithParams(char const* name, luax::Table const& params);
};

} // namespace analytics

namespace analyticsHelper {

/// Configures and starts the component. The text may be null.
void init(char const* configuration);
void term();

} // namespace analyticsHelper
