#pragma once

#include "cstl/StringDC.h"
#include "game/ap/drawing/IDrawing.h"
#include "game/ap/drawing/SubMovies.h"
#include "swf/FlashRef.h"
#include "swf/MovieControllerListener.h"

namespace ap::drawing {

/// A movie that is centred on the point. The movie manager advances it, but the drawing draws it.
///
/// If the movie doesn't load, nothing is drawn and the animations end at once.
class FlashDrawing : public IDrawing, public swf::MovieControllerListener {
public:
    /// `scale` is in pixels of the screen for each of the movie's.
    FlashDrawing(char const* movie, float scale, SubMovies const& subMovies);

    ComponentCode getCode() const override { return PD_FLASH; }
    void appear() final;
    void disappear() final;
    void render() final;
    /// The movie's height on the screen.
    float getSize() const final;
    virtual float getScale() const { return _scale; }

    /// The path is taken as it is, and played in the direction of the one that it replaces.
    void changeDissapearAnimation(char const* path) { _disappearAnim.path = path; }

protected:
    char const* _getMovieName() const { return _movieName.data(); }
    /// All of them forwards.
    SubMovies _getSubMovies() const;

private:
    struct Animation {
        explicit Animation(char const* signedPath);

        int from() const;
        int to() const;

        bool isReversed;
        cstl::StringDC<char> path;
    };

    void handleEvent(swf::MovieController* controller, swf::MovieEvent event) final;
    void _rewindSubMovies();
    void _playWithChildren(Animation const& animation, bool cycled, swf::MovieControllerListener* listener);
    swf::FlashInstance* _movie() const { return _flash.getFlashInstance(); }

    cstl::StringDC<char> _movieName;
    float _scale;
    Animation _appearAnim;
    Animation _disappearAnim;
    Animation _onceAnim;
    Animation _loopAnim;
    swf::FlashRef _flash;
};

} // namespace ap::drawing
