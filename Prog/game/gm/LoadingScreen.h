#pragma once

/// The loading screen keeps a movie playing on the shell's render thread while the scripts hold up the UI
/// thread. The functions are for the UI thread.
namespace gm {

/// Refers to a movie, or to none, without owning it: anything with `update(seconds)` and `render()`.
class LoadingMovie {
public:
    LoadingMovie() = default;

    template <class Movie>
    LoadingMovie(Movie* movie)
        : _movie(movie),
          _update([](void* self, float seconds) { static_cast<Movie*>(self)->update(seconds); }),
          _render([](void* self) { static_cast<Movie*>(self)->render(); }) {}

    bool is(void const* movie) const { return _movie == movie; }

    // Both do nothing without a movie.
    void update(float seconds) const;
    void render() const;

private:
    void* _movie = nullptr;
    void (*_update)(void*, float) = nullptr;
    void (*_render)(void*) = nullptr;
};

/// Says how a frame of the loading screen is drawn. The function runs on the render thread, with the movie
/// advanced and locked.
void setLoadingScreenPainter(void (*paint)(LoadingMovie const& movie));

/// While the screen is shown already, it keeps its movie.
void loadingScreenBegin(LoadingMovie movie);
void loadingScreenChange(LoadingMovie movie);
/// Also gives up whatever `lockFlash` still holds. Returns once the render thread has stopped. The next frame
/// doesn't count the time of this one.
void loadingScreenEnd();
bool isLoadingOn();

/// Keep the render thread away from the movie. The calls nest, and do nothing while the screen isn't shown.
void lockFlash();
void unlockFlash();

/// To be called before any movie is destroyed: if it is the one shown, the screen goes on without it.
void loadingScreenForget(void const* movie);

} // namespace gm
