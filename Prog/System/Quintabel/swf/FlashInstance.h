#pragma once

#include "cstl/Event.h"
#include "mem/PoolArray.h"
#include "swf/FlashInstanceCreationData.h"
#include "swf/LabelController.h"
#include "swf/MovieController.h"

#include <memory>

namespace swf {

/// One playing copy of a movie, with its controllers and its place on the screen. It keeps the movie's data
/// loaded. Most instances belong to a `FlashRef`, which has the manager advance and draw them.
///
/// It is made, changed and destroyed on the UI thread; the render thread may advance and draw it meanwhile.
/// `MovieController` explains frames and ranges. A path that isn't found is logged, and nothing happens.
class FlashInstance : public cstl::HandleTarget<FlashInstance> {
public:
    /// Null when the file is no completely loaded movie, or memory has run out.
    static std::unique_ptr<FlashInstance> create(MovieFile const& file);
    FlashInstance(FlashInstance const&) = delete;
    FlashInstance& operator=(FlashInstance const&) = delete;
    /// Interrupts the listeners.
    ~FlashInstance();

    /// Emitted while an instance that is being destroyed can still be drawn, with no lock held.
    static cstl::Event1<FlashInstance*>& destroyingEvent();

    /// Advances the timelines, and tells the listeners of those that have ended. They may destroy the
    /// instance.
    void update(float seconds);
    /// Draws through the HUD renderer, without flushing it.
    void render();

    FlashInstanceCreationData const& getData() const { return _data; }

    // The root timeline.
    uint32_t currentFrame() const { return _rootController->currentFrame(); }
    bool isPlaying() const { return _rootController->isPlaying(); }
    uint32_t numFrames() const { return _rootController->numFrames(); }
    int getFrameByLabel(char const* label) const { return _rootController->getFrameByLabel(label); }
    void play(int from, int to, bool cycled) { _rootController->play(from, to, cycled); }

    /// By its path, in which either slash separates and the outer ones may be left out; or else by its
    /// movie's name. Null, "" and "/" are the root. A miss gives null and is not logged.
    MovieController* getMovieController(char const* path) const;
    /// Null beyond the count.
    MovieController* getMovieControllerByIdx(int index) const;
    uint32_t getMovieControllerCount() const { return static_cast<uint32_t>(_movieControllers.size()); }
    std::span<MovieController> getMovieControllers() const { return _movieControllers.span(); }
    /// The first path that ends in "/<postfix>", or null.
    char const* tryToFindFullPathByPostfix(char const* postfix) const;

    void subMoviePlay(char const* path, int from, int to, bool cycled, MovieControllerListener* listener);
    bool subMovieIsPlaying(char const* path) const;
    /// Both give -1 for a miss.
    int getMovieFrame(char const* path) const;
    int subMovieGetFrameByLabel(char const* path, char const* label) const;

    // These work on all timelines below the one at `path`, at any depth, and not on that one itself.
    void subMoviePlayChildren(char const* path, int from, int to, bool cycled,
                              MovieControllerListener* listener);
    void subMovieContinuePlayChildren(char const* path, int from, int to, bool cycled,
                                      MovieControllerListener* listener);
    void subMoviePlayChildrenRandomly(char const* path, int from, int to, bool cycled,
                                      MovieControllerListener* listener);
    void subMovieStopChildren(char const* path);

    /// The first with exactly this label, or null.
    LabelController* getLabelController(char const* label) const;
    std::span<LabelController> getLabelControllers() const { return _labelControllers.span(); }
    /// The setters log an unknown label, and give false.
    bool setTextByLabel(char const* label, char const* text);
    bool setTranslatedTextByLabel(char const* label, utils::Utf16 const* text);
    bool setTextColorByLabelARGB(char const* label, int a, int r, int g, int b);
    char const* getTextByLabel(char const* label) const;

    /// Exchange the picture of a replaceable timeline, in all instances; see `ReplaceableCharacter`.
    bool replaceByTexture(char const* path, char const* textureFile);
    bool replaceByGfxTexture(char const* path, gfx::tex::Texture* texture);

    /// Where the movie is drawn; at first the whole viewport.
    ScreenRect const& getRect() const { return _rect; }
    void setRect(ScreenRect const& rect);
    void setRect(float x0, float y0, float x1, float y1) { setRect({x0, y0, x1, y1}); }
    /// Centres the movie there, with one of its pixels to one of the screen's.
    void setPosition(float x, float y);
    /// Centres it there, and keeps its size.
    void setPosition2(float x, float y);

    /// In movie pixels, and in fractions of the viewport.
    float getOriginalMovieWidth() const { return _data.rect.width(); }
    float getOriginalMovieHeight() const { return _data.rect.height(); }
    float getOriginalMovieWidthUCS() const;
    float getOriginalMovieHeightUCS() const;

    /// The depth for the HUD renderer. Of several characters under a touch the one with the greatest is hit.
    float getZCoord() const { return _zCoord; }
    void setZCoord(float z);
    /// Whether texts shrink with the shorter side of the rectangle.
    bool getScaleFontsByRect() const { return _scalesFontsByRect; }
    void setScaleFontsByRect(bool scales);
    /// Whether its shapes can be hit. Its texts always can.
    bool getCheckInput() const { return _checksInput; }
    void setCheckInput(bool checks);

    void debugPrintMovieControllers() const;
    void debugPrintLabelControllers() const;

private:
    friend MovieController;

    explicit FlashInstance(MovieFile const& file);
    bool _initialise();
    StateBlock _state() const { return StateBlock(reinterpret_cast<std::byte*>(_stateWords.data())); }
    /// Calls `visit(Charaster&)` for the characters from which all others are reached.
    template <class Visit>
    void _forEachEntryCharacter(Visit visit) const;

    MovieController* _findByMovieName(char const* name) const;
    MovieController* _requireMovie(char const* path) const;
    LabelController* _requireLabel(char const* label, char const* logPrefix) const;
    ReplaceableCharacter* _findReplaceableCharacter(char const* path) const;
    template <class Visit>
    void _forEachDescendant(char const* path, Visit visit);
    template <class Result>
    void _playDescendants(char const* path,
                          Result (MovieController::*play)(int, int, bool, MovieControllerListener*), int from,
                          int to, bool cycled, MovieControllerListener* listener);

    MovieFile const _file;
    FlashInstanceCreationData& _data;
    cstl::RefPtr<InstanceLife> const _life = cstl::makeRef<InstanceLife>();
    /// The state block, in words for the sake of its alignment.
    mem::PoolArray<uintptr_t> _stateWords;
    mem::PoolArray<MovieController> _movieControllers;
    mem::PoolArray<LabelController> _labelControllers;
    MovieController* _rootController = nullptr;
    /// Those that have a listener, in the order in which they got it.
    cstl::SafeExclusiveBDList<MovieController, FlashInstance> _playingControllers;

    ScreenRect _rect = {0, 0, 1, 1};
    float _zCoord = -1;
    bool _scalesFontsByRect = false;
    bool _checksInput = true;
};

/// Base of a control that owns the instance it shows.
class SwfControl {
public:
    virtual ~SwfControl() = default;

    std::unique_ptr<FlashInstance> instance;
};

} // namespace swf
