#pragma once

namespace ap::drawing {

/// The paths of the timelines that a movie drawing plays. A leading "-" plays one backwards.
struct SubMovies {
    /// For these two, null is the movie's root.
    char const* appear = nullptr;
    char const* disappear = nullptr;
    /// These two start with the drawing, unless they are null.
    char const* once = nullptr;
    char const* loop = nullptr;
};

} // namespace ap::drawing
