#pragma once

/// The game's frame: the order in which its modules advance, and in which its layers are drawn.
namespace gm {

class LoadingMovie;

void update(float elapsed);
void render();

/// Takes the place of `render`, on the render thread, while the loading screen is shown.
void paintLoadingScreen(LoadingMovie const& movie);

} // namespace gm
