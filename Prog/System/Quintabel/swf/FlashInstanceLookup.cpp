// The operations of an instance that find a timeline by its path, or a text by its label.

#include "ovs/Log.h"
#include "ovs/Path.h"
#include "swf/FlashInstance.h"
#include "swf/LogChannel.h"
#include "swf/Movie.h"
#include "swf/ReplaceableCharacter.h"

#include <algorithm>
#include <string_view>

namespace swf {
namespace {

// A string_view must not be built from a null pointer, so null becomes the empty view.
std::string_view viewOf(char const* text) {
    return text ? text : "";
}

// Null equals nothing, not even another null, so a controller without a name or label is never
// found by passing null.
bool areSame(char const* one, char const* other) {
    return one && other && std::string_view(one) == other;
}

// Drops one separator at most: "/menu/button" becomes "menu/button", while null, "" and "/" all
// come out empty.
std::string_view withoutLeadingSeparator(char const* path) {
    std::string_view const view = viewOf(path);
    return view.substr(!view.empty() && ovsPathIsSeparator(view.front()) ? 1 : 0);
}

/// Both come without their leading separator. `wanted` may have a trailing one to spare.
bool isPathOf(std::string_view stored, std::string_view wanted) {
    // The spare separator goes only when it accounts for the whole difference in length: "menu/"
    // fits a stored "menu", but "menu//" does not.
    if (wanted.size() == stored.size() + 1 && ovsPathIsSeparator(wanted.back())) {
        wanted.remove_suffix(1);
    }
    // An empty stored path matches nothing. Case counts, but one kind of separator stands for
    // another.
    return !stored.empty() && std::ranges::equal(stored, wanted, [](char one, char other) {
        return one == other || (ovsPathIsSeparator(one) && ovsPathIsSeparator(other));
    });
}

// The character after the ancestor has to be a slash, so "/menu/button" is below "/menu", but
// "/menu2" and "/menu" itself are not. An empty ancestor has every path that starts with a slash
// below it.
bool isBelow(std::string_view path, std::string_view ancestor) {
    return path.starts_with(ancestor) && path.substr(ancestor.size()).starts_with('/');
}

} // namespace

MovieController* FlashInstance::getMovieController(char const* path) const {
    std::string_view const wanted = withoutLeadingSeparator(path);
    // Null, "" and "/" all mean the root timeline, and are settled before the search because
    // isPathOf matches no empty path.
    if (wanted.empty()) {
        return _rootController;
    }
    for (MovieController& controller : _movieControllers) {
        if (isPathOf(withoutLeadingSeparator(controller.path()), wanted)) {
            return &controller;
        }
    }
    // A full path takes precedence over a name. The name search gets the caller's string
    // unchanged, so "/button" does not find a timeline whose name is "button", while plain
    // "button" does.
    return _findByMovieName(path);
}

MovieController* FlashInstance::_findByMovieName(char const* name) const {
    MovieController* first = nullptr;
    for (MovieController& controller : _movieControllers) {
        if (!areSame(controller.name(), name)) {
            continue;
        }
        // The walk goes on after the first match only to report ambiguity. Three matches log two
        // warnings, each naming the first, and the first in list order is still the result.
        if (first) {
            OVS_LOG_WARNING(playerLogChannel)
                << "several movie controllers are found for movie path: '" << name << "' (first: '"
                << first->path() << "', second: '" << controller.path()
                << "'), try to specifying more concrete path (proto: " << _data.name << ')';
        } else {
            first = &controller;
        }
    }
    return first;
}

// Lookup for operations that can't go on without a timeline: the failure is logged here, and
// callers only have to handle null.
MovieController* FlashInstance::_requireMovie(char const* path) const {
    MovieController* const controller = getMovieController(path);
    if (!controller) {
        OVS_LOG_ERROR(playerLogChannel) << "sub-movie " << path << " isn't found in swf " << _data.name;
    }
    return controller;
}

MovieController* FlashInstance::getMovieControllerByIdx(int index) const {
    // The cast turns a negative index into a huge one, -1 into 4294967295, so a single comparison
    // refuses both ends of the range.
    return static_cast<uint32_t>(index) < _movieControllers.size() ? &_movieControllers[index] : nullptr;
}

char const* FlashInstance::tryToFindFullPathByPostfix(char const* postfix) const {
    for (MovieController const& controller : _movieControllers) {
        // Only the part after the last slash is compared, so "button" finds "/menu/button", but a
        // postfix that itself holds a slash finds nothing. The first match in list order wins.
        size_t const lastSlash = viewOf(controller.path()).rfind('/');
        // The npos test also covers a null path, whose view is empty, before the pointer is added
        // to.
        if (lastSlash != std::string_view::npos && areSame(controller.path() + lastSlash + 1, postfix)) {
            return controller.path();
        }
    }
    return nullptr;
}

void FlashInstance::subMoviePlay(char const* path, int from, int to, bool cycled,
                                 MovieControllerListener* listener) {
    // When the path isn't found nothing is played, and the listener hears nothing of it.
    if (MovieController* const controller = _requireMovie(path)) {
        controller->play(from, to, cycled, listener);
    }
}

bool FlashInstance::subMovieIsPlaying(char const* path) const {
    MovieController const* const controller = _requireMovie(path);
    // A timeline that isn't found counts as not playing, so false alone does not prove that it
    // exists.
    return controller && controller->isPlaying();
}

int FlashInstance::getMovieFrame(char const* path) const {
    MovieController const* const controller = _requireMovie(path);
    // A missing timeline is logged and gives noFrame rather than frame 0, which would look like a
    // valid position.
    return controller ? static_cast<int>(controller->currentFrame()) : Movie::noFrame;
}

int FlashInstance::subMovieGetFrameByLabel(char const* path, char const* label) const {
    MovieController const* const controller = _requireMovie(path);
    return controller ? controller->getFrameByLabel(label) : Movie::noFrame;
}

// Visits the timelines at any depth below the path, in list order, but not the one at the path
// itself.
template <class Visit>
void FlashInstance::_forEachDescendant(char const* path, Visit visit) {
    MovieController const* const ancestor = _requireMovie(path);
    if (!ancestor) {
        return;
    }
    // Any event may end the instance.
    cstl::WeakPtr<FlashInstance> const self = this;
    // The weak pointer is tested before the list's size is read: once a visit has ended the
    // instance, neither the list nor the ancestor may be touched. An index is used because the
    // loop has to make this test between visits.
    for (size_t index = 0; self && index < _movieControllers.size(); ++index) {
        if (isBelow(viewOf(_movieControllers[index].path()), viewOf(ancestor->path()))) {
            visit(_movieControllers[index]);
        }
    }
}

// The member pointer chooses how each timeline starts. Its return type is a template parameter
// because the result is dropped, so any will do.
template <class Result>
void FlashInstance::_playDescendants(char const* path,
                                     Result (MovieController::*play)(int, int, bool,
                                                                     MovieControllerListener*),
                                     int from, int to, bool cycled, MovieControllerListener* listener) {
    // Any event may end the listener; the remaining timelines then play without one.
    cstl::WeakPtr<MovieControllerListener> const livingListener = listener;
    // The weak pointer is read once per timeline, not once before the walk, or a listener
    // destroyed by an early event would be handed to the later ones. Capturing by reference is
    // enough, as the walk ends before this call returns.
    _forEachDescendant(path,
                       [&](MovieController& each) { (each.*play)(from, to, cycled, livingListener.get()); });
}

// Despite the name this reaches grandchildren and deeper too, and gives all of them the same frame
// range. The timeline at the path is left as it is.
void FlashInstance::subMoviePlayChildren(char const* path, int from, int to, bool cycled,
                                         MovieControllerListener* listener) {
    _playDescendants(path, &MovieController::play, from, to, cycled, listener);
}

void FlashInstance::subMovieContinuePlayChildren(char const* path, int from, int to, bool cycled,
                                                 MovieControllerListener* listener) {
    _playDescendants(path, &MovieController::continuePlay, from, to, cycled, listener);
}

void FlashInstance::subMoviePlayChildrenRandomly(char const* path, int from, int to, bool cycled,
                                                 MovieControllerListener* listener) {
    _playDescendants(path, &MovieController::playRandomly, from, to, cycled, listener);
}

void FlashInstance::subMovieStopChildren(char const* path) {
    // The timeline at the path isn't stopped, only those below it.
    _forEachDescendant(path, [](MovieController& each) { each.stop(); });
}

// Labels are compared exactly, and of several equal ones the first in the list is taken, so the
// others can't be reached this way.
LabelController* FlashInstance::getLabelController(char const* label) const {
    for (LabelController& controller : _labelControllers) {
        if (areSame(controller.label(), label)) {
            return &controller;
        }
    }
    return nullptr;
}

// The prefix tells the log which operation asked, since several share this lookup.
LabelController* FlashInstance::_requireLabel(char const* label, char const* logPrefix) const {
    LabelController* const controller = getLabelController(label);
    if (!controller) {
        OVS_LOG_ERROR(playerLogChannel)
            << logPrefix << "Item label not found: " << label << " (proto: " << _data.name << ')';
    }
    return controller;
}

bool FlashInstance::setTextByLabel(char const* label, char const* text) {
    LabelController* const controller = _requireLabel(label, "(FlashInstance::setTextByLabel): ");
    if (controller) {
        controller->setText(text);
    }
    // True means that the label exists, not that its text has changed: a null text is refused by
    // the controller and still gives true.
    return controller != nullptr;
}

bool FlashInstance::setTranslatedTextByLabel(char const* label, utils::Utf16 const* text) {
    LabelController* const controller = _requireLabel(label, "(FlashInstance::setTranslatedTextByLabel: ");
    if (controller) {
        controller->setTextW(text);
    }
    return controller != nullptr;
}

bool FlashInstance::setTextColorByLabelARGB(char const* label, int a, int r, int g, int b) {
    LabelController* const controller = _requireLabel(label, "(FlashInstance::setTextColorByLabelARGB: ");
    if (controller) {
        // Alpha comes first, and only the low byte of each value counts, so 256 acts as 0.
        controller->setColor255(a, r, g, b);
    }
    return controller != nullptr;
}

char const* FlashInstance::getTextByLabel(char const* label) const {
    // Unlike the setters this doesn't log a missing label. Null means that there is no such label,
    // while a label set by setTextW gives an empty text.
    LabelController const* const controller = getLabelController(label);
    return controller ? controller->getText() : nullptr;
}

ReplaceableCharacter* FlashInstance::_findReplaceableCharacter(char const* path) const {
    MovieController const* const controller = getMovieController(path);
    if (!controller) {
        OVS_LOG_ERROR(characterLogChannel) << "Failed to find movie controller by path " << path;
        // Listing the known paths beside the error lets a misspelt one be spotted in the log.
        debugPrintMovieControllers();
        return nullptr;
    }
    // A timeline is replaceable if an entry here is the very movie object that its controller
    // plays, compared by address. The list belongs to the movie's data, which its instances have
    // in common, and not to this instance.
    for (ReplaceableCharacter* const replaceable : _data.replaceables) {
        if (replaceable->asMovie() == &controller->movie()) {
            return replaceable;
        }
    }
    OVS_LOG_ERROR(characterLogChannel) << "Failed to find replaceable character " << path;
    return nullptr;
}

bool FlashInstance::replaceByTexture(char const* path, char const* textureFile) {
    ReplaceableCharacter* const replaceable = _findReplaceableCharacter(path);
    // Both a path that leads to nothing replaceable and a replacement that fails give false; only
    // the first is logged here.
    return replaceable && replaceable->replaceTexture(textureFile);
}

bool FlashInstance::replaceByGfxTexture(char const* path, gfx::tex::Texture* texture) {
    ReplaceableCharacter* const replaceable = _findReplaceableCharacter(path);
    return replaceable && replaceable->replaceTexture(texture);
}

void FlashInstance::debugPrintMovieControllers() const {
    OVS_LOG_REPORT(playerLogChannel) << "debug print movie controllers, flash: '" << _data.name << '\'';
    for (MovieController const& controller : _movieControllers) {
        OVS_LOG_REPORT(playerLogChannel) << "    debug sub-movie: '" << controller.path() << '\'';
    }
}

void FlashInstance::debugPrintLabelControllers() const {
    OVS_LOG_REPORT(playerLogChannel) << "debug print label controllers, flash: '" << _data.name << '\'';
    for (LabelController const& controller : _labelControllers) {
        OVS_LOG_REPORT(playerLogChannel) << "    debug label: '" << controller.label() << '\'';
    }
}

} // namespace swf
