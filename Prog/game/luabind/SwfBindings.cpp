/*
 * Binds the Flash classes for Lua under `swf` and lets scripts hear about movie events. A script
 * starts from the manager or a `FlashRef`, gets to an instance, and from there to its movie and
 * label controllers, either by a direct call or through an iterator. A listener given to a movie
 * controller's `play` leads back the other way: its `threadSafeHandleEvent` passes the event
 * through a messenger to the script's handler. `registerSwfBindings` opens the `swf` namespace
 * once and shares it among the registrars, except for the listeners' one, which opens
 * `swf.luawrap` itself.
 */
#include "lua/bind/Namespace.h"
#include "lua/wrap/MessengerSlot.h"
#include "swf/FlashInstance.h"
#include "swf/FlashManager.h"
#include "swf/ThreadSafeMovieControllerListener.h"

// The classes of opaque handles.
#include "font3/BaseFont.h"
#include "gfx/tex/Texture.h"

using namespace lua::bind;

namespace swf::luawrap {

/// Both kinds of listener are thread-safe for scripts, since Lua must never run on the render thread. They
/// differ only in the name of their handler.
class ScriptListener : public swf::ThreadSafeMovieControllerListener {
public:
    // Marked `final`, so that both listener classes below keep to this one path into the script.
    // The controller goes on as a bare pointer, with the event after it.
    void threadSafeHandleEvent(MovieController* controller, MovieEvent event) final {
        messenger.call(controller, event);
    }

    // Public because the registration binds it by member pointer, once for each derived class and
    // each time under that class's handler name.
    lua::wrap::MessengerSlot messenger;
};

// The variant whose script handler is `handleEvent`. Its registration also exposes
// `breakListenerLink`, so a script can cut the link before the object is destroyed.
struct MovieControllerListener final : ScriptListener {
    // The link has to go while `messenger` still exists. This body runs first, then
    // `ScriptListener` destroys the messenger, and only after that does the destructor of the
    // engine's base class start, which would be too late.
    ~MovieControllerListener() override { breakListenerLink(); }
};

// The variant whose script handler is `threadSafeHandleEvent`. Inside `swf::luawrap` its name
// hides the engine's class of the same name, which therefore needs its `swf::` in front.
struct ThreadSafeMovieControllerListener final : ScriptListener {
    // Breaks the link before the messenger is destroyed, for the same reason as in the class
    // above.
    ~ThreadSafeMovieControllerListener() override { breakListenerLink(); }
};

} // namespace swf::luawrap

namespace swf {
namespace {

using Listener = MovieControllerListener;

/// Walks one of an instance's arrays, again and again. It starts past the end.
template <class Controller, std::span<Controller> (FlashInstance::*array)() const>
class ControllersIterator {
public:
    // Starting at the array's size makes the first `next()` move to element 0. A start at 0 would
    // make it skip that element.
    explicit ControllersIterator(FlashInstance* instance) : _instance(instance), _position(_items().size()) {}

    // With three elements the calls visit 0, 1 and 2, the fourth reaches 3 and gives false, and
    // the fifth begins a new round at 0. With an empty array the position stays at 0 and each call
    // gives false.
    bool next() {
        _position = _position < _items().size() ? _position + 1 : 0;
        return object() != nullptr;
    }
    // Null whenever the position lies outside the array, as after a full round or once the
    // instance is gone. Otherwise it points at the element itself, not at a copy.
    Controller* object() const { return _position < _items().size() ? &_items()[_position] : nullptr; }
    // Tells whether there is anything to walk, not whether the iterator stands on an element. Just
    // after construction over a filled array this is true while `object()` is still null.
    bool valid() const { return !_items().empty(); }

private:
    // Fetches the array anew on each call, so no span is held while the instance changes. A null
    // or destroyed instance counts as an empty array, which is why the public methods need no test
    // for it.
    std::span<Controller> _items() const {
        return _instance ? (_instance.get()->*array)() : std::span<Controller>();
    }

    // Weak, so the iterator does not keep the instance alive. It must stay declared before
    // `_position`, since members are initialised in that order and the position's first value is
    // read through it.
    cstl::WeakPtr<FlashInstance> _instance;
    // An index into the array, where the array's size or anything above it means past the end.
    size_t _position;
};

using LabelControllersIterator = ControllersIterator<LabelController, &FlashInstance::getLabelControllers>;
using MovieControllersIterator = ControllersIterator<MovieController, &FlashInstance::getMovieControllers>;

// Changes only the pointer's type: no text is copied or converted, and null stays null.
utils::Utf16 const* toEngineText(char16_t const* text) {
    return reinterpret_cast<utils::Utf16 const*>(text);
}

void registerManager(Namespace& swf) {
    swf.beginClass<FlashManager>("FlashManager")
        .singleton("instance")
        .method<&FlashManager::isLoaded>("isLoaded")
        .method<&FlashManager::loadFlash>("loadFlash")
        .method<&FlashManager::getDataByName>("getDataByName")
        .method<&FlashManager::unloadFlash>("unloadFlash")
        .method<&FlashManager::unloadAll>("unloadAll")
        .method<&FlashManager::addLoadRequest>("addLoadRequest")
        .method<&FlashManager::hasMoreRequests>("hasMoreRequests")
        .method<&FlashManager::processLoadRequests>("processLoadRequests");
}

void registerInstance(Namespace& swf) {
    using Instance = FlashInstance;
    swf.beginClass<Instance>("FlashInstance")
        .method<&Instance::currentFrame>("currentFrame")
        .method<&Instance::isPlaying>("isPlaying")
        .method<&Instance::numFrames>("numFrames")
        .method<&Instance::play>("play")
        .method<&Instance::getFrameByLabel>("getFrameByLabel")
        .method<NilAllowed>("setTextByLabel", [](Instance& self, char const* label,
                                                 char const* text) { self.setTextByLabel(label, text); })
        .method<NilAllowed>("setTranslatedTextByLabel",
                            [](Instance& self, char const* label, char16_t const* text) {
                                // The engine's result is passed back here, whereas the lambda of
                                // `setTextByLabel` above returns nothing to the script.
                                return self.setTranslatedTextByLabel(label, toEngineText(text));
                            })
        .method<&Instance::setTextColorByLabelARGB>("setTextColorByLabelARGB")
        .method<&Instance::getTextByLabel>("getTextByLabel")
        .method<&Instance::getOriginalMovieWidth>("getOriginalMovieWidth")
        .method<&Instance::getOriginalMovieHeight>("getOriginalMovieHeight")
        .method<&Instance::getOriginalMovieWidthUCS>("getOriginalMovieWidthUCS")
        .method<&Instance::getOriginalMovieHeightUCS>("getOriginalMovieHeightUCS")
        .method<&Instance::subMoviePlay, NilAllowed>("subMoviePlay")
        .method<&Instance::subMovieIsPlaying, NilAllowed>("subMovieIsPlaying")
        .method<&Instance::subMovieGetFrameByLabel, NilAllowed>("subMovieGetFrameByLabel")
        .method<&Instance::getMovieFrame, NilAllowed>("getMovieFrame")
        .method<&Instance::subMoviePlayChildren, NilAllowed>("subMoviePlayChildren")
        .method<&Instance::subMoviePlayChildrenRandomly, NilAllowed>("subMoviePlayChildrenRandomly")
        .method<&Instance::subMovieContinuePlayChildren, NilAllowed>("subMovieContinuePlayChildren")
        .method<&Instance::subMovieStopChildren, NilAllowed>("subMovieStopChildren")
        .method<&Instance::setZCoord>("setZCoord")
        .method<&Instance::getZCoord>("getZCoord")
        .method<&Instance::setPosition>("setPosition")
        .method<&Instance::setPosition2>("setPosition2")
        .method("setRect",
                [](Instance& self, float x0, float y0, float x1, float y1) { self.setRect(x0, y0, x1, y1); })
        .method<&Instance::setScaleFontsByRect>("setScaleFontsByRect")
        .method<&Instance::setCheckInput>("setCheckInput")
        .method<&Instance::getMovieControllerCount>("getMovieControllerCount")
        .method<&Instance::getMovieControllerByIdx>("getMovieControllerByIdx")
        .method<&Instance::getMovieController, NilAllowed>("getMovieController")
        .method<&Instance::getLabelController>("getLabelController")
        .method<&Instance::tryToFindFullPathByPostfix>("tryToFindFullPathByPostfix")
        .method<&Instance::replaceByTexture>("replaceByTexture")
        .method<&Instance::replaceByGfxTexture>("replaceByGfxTexture")
        .method<&Instance::debugPrintMovieControllers>("debugPrintMovieControllers")
        .method<&Instance::debugPrintLabelControllers>("debugPrintLabelControllers");
}

// Serves both iterators, which must therefore share the same three methods and a constructor from
// an instance. The word `template` before each member is needed because the class object's type
// depends on `Iterator`, and `<` would otherwise be read as less-than.
template <class Iterator>
void registerIterator(Namespace& swf, char const* name) {
    swf.beginClass<Iterator>(name)
        .template constructor<FlashInstance*>()
        .template method<&Iterator::next>("next")
        .template method<&Iterator::object>("object")
        .template method<&Iterator::valid>("valid");
}

// `setLevel` takes a signed number and converts it to the engine's unsigned one, so -1 would
// arrive as 4294967295.
void registerRef(Namespace& swf) {
    swf.beginClass<FlashRef>("FlashRef")
        .constructor<NilAllowed, char const*>()
        .method<&FlashRef::isHidden>("isHidden")
        .method<&FlashRef::isPaused>("isPaused")
        .method<&FlashRef::level>("level")
        .method<&FlashRef::playSpeed>("playSpeed")
        .method<&FlashRef::setHidden>("setHidden")
        .method<&FlashRef::setPaused>("setPaused")
        .method("setLevel", [](FlashRef& self, int level) { self.setLevel(static_cast<uint32_t>(level)); })
        .method<&FlashRef::setPlaySpeed>("setPlaySpeed")
        .method<&FlashRef::getFlashInstance>("getFlashInstance");
}

// In the lambda for `play`, `Listener` is the engine's `swf::MovieControllerListener`, not the
// script class of that name in `luawrap`.
void registerMovieController(Namespace& swf) {
    using Controller = MovieController;
    swf.beginClass<Controller>("MovieController")
        .method<&Controller::name>("name")
        .method<&Controller::path>("path")
        .method<&Controller::numFrames>("numFrames")
        .method<&Controller::currentFrame>("currentFrame")
        .method<&Controller::setCurrentFrame>("setCurrentFrame")
        .method<&Controller::isPlaying>("isPlaying")
        .method<&Controller::isCycled>("isCycled")
        .method<&Controller::isPlayedBy, NilAllowed>("isPlayedBy")
        .method<&Controller::playingDirection>("playingDirection")
        .method<&Controller::getFrameName>("getFrameName")
        .method<&Controller::getFrameByLabel>("getFrameByLabel")
        .method<NilAllowed>("play", [](Controller& self, int from, int to, bool cycled,
                                       Listener* listener) { self.play(from, to, cycled, listener); })
        .method<&Controller::playLabels, NilAllowed>("playLabels")
        .method<&Controller::continuePlay, NilAllowed>("continuePlay")
        .method<&Controller::continuePlayLabels, NilAllowed>("continuePlayLabels")
        .method<&Controller::gotoFrame>("gotoFrame")
        .method<&Controller::gotoFrameByLabel>("gotoFrameByLabel")
        .method<&Controller::stop>("stop")
        .method<&Controller::getMovieSize>("getMovieSize")
        .method<&Controller::getTextureOverride>("getTextureOverride")
        .method<&Controller::setTextureOverride, NilAllowed>("setTextureOverride")
        .method<&Controller::debugPrintFrameLabels>("debugPrintFrameLabels");
}

// The two wide text calls convert pointers in opposite directions: `setTextW` through
// `toEngineText`, and `getTextW` by the reverse cast on the pointer the label returns.
void registerLabelController(Namespace& swf) {
    using Label = LabelController;
    swf.beginClass<Label>("LabelController")
        .method<&Label::setText, NilAllowed>("setText")
        .method<NilAllowed>("setTextW",
                            [](Label& self, char16_t const* text) { self.setTextW(toEngineText(text)); })
        .method<&Label::getText>("getText")
        .method("getTextW", [](Label& self) { return reinterpret_cast<char16_t const*>(self.getTextW()); })
        .method<&Label::setColor255>("setColor255")
        .method<&Label::setColor1>("setColor1")
        .method<&Label::setFont>("setFont")
        .method<&Label::getFont>("getFont")
        .method<&Label::setSizes>("setSizes")
        .method<&Label::forceSetFontScale>("forceSetFontScale");
}

// Each listener is registered twice: as a bound C++ class in `swf.luawrap`, with the engine's
// listener as its base, and as a script class directly under `swf`. The handler's name stands in
// both places, so a rename has to change the two together.
void registerListeners(lua_State* state) {
    using Plain = luawrap::MovieControllerListener;
    using ThreadSafe = luawrap::ThreadSafeMovieControllerListener;
    Namespace luawrap(state, "swf.luawrap");

    luawrap.beginClass<Plain>("MovieControllerListener")
        .base<Listener>()
        .constructor<>()
        .method<&Plain::breakListenerLink>("breakListenerLink")
        .messenger<&Plain::messenger>("handleEvent");
    lua::wrap::defineScriptClass(state, "swf.MovieControllerListener", {"handleEvent"},
                                 {"breakListenerLink"});

    luawrap.beginClass<ThreadSafe>("ThreadSafeMovieControllerListener")
        .base<Listener>()
        .constructor<>()
        .messenger<&ThreadSafe::messenger>("threadSafeHandleEvent");
    lua::wrap::defineScriptClass(state, "swf.ThreadSafeMovieControllerListener", {"threadSafeHandleEvent"});
}

} // namespace
} // namespace swf

void registerSwfBindings(lua_State* state) {
    using namespace swf;
    Namespace space(state, "swf");
    space.constant("MovieEvent_AnimationStarted", MovieEvent_AnimationStarted)
        .constant("MovieEvent_AnimationStopped", MovieEvent_AnimationStopped)
        .constant("MovieEvent_AnimationInterrupted", MovieEvent_AnimationInterrupted);
    registerManager(space);
    registerInstance(space);
    registerIterator<LabelControllersIterator>(space, "LabelControllersIterator");
    registerIterator<MovieControllersIterator>(space, "MovieControllersIterator");
    registerRef(space);
    registerMovieController(space);
    registerLabelController(space);
    registerListeners(state);
}
