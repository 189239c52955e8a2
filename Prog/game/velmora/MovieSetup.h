#pragma once

// How the game configures and joins the movie player and its fonts.
namespace gm {

/// Gives the fonts their pool and their reference resolution, and the hit tester its room. Before any starts.
void configureMoviesAndFonts();
/// Lets go of the fonts' pool, after all have stopped.
void releaseFontPool();

/// Starts the movie manager, and sees to it that the loading screen drops a movie that is destroyed.
bool startMovies();
void stopMovies();

/// Keeps the fonts' sizes in step with the device's viewport. For the thread that draws.
void updateFontViewport();

} // namespace gm
