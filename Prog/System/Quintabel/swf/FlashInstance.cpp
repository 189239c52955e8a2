// An instance's life, frame and place on the screen. FlashInstanceLookup.cpp has all that goes by a name.

#include "swf/FlashInstance.h"

#include "gfx/rhw/Device.h"
#include "swf/Movie.h"
#include "swf/PlayerLock.h"
#include "swf/RenderContext.h"
#include "swf/Text.h"
#include "swf/prick/Pricker.h"

namespace swf {
namespace {

ScreenRect centeredOn(float x, float y, float width, float height) {
    return {x - width / 2, y - height / 2, x + width / 2, y + height / 2};
}

void drawBackground(rend::FastHUDRenderer& hud, ScreenRect const& rect, gfx::Argb color, float depth) {
    auto const [x0, y0, x1, y1] = rect;
    rend::FastHUDRenderer::Vertex const quad[] = {{x0, y0, 0, 0}, {x0, y1, 0, 1}, {x1, y1, 1, 1},
                                                  {x0, y0, 0, 0}, {x1, y1, 1, 1}, {x1, y0, 1, 0}};
    hud.drawTriangles(quad, std::size(quad), color, nullptr, depth);
}

} // namespace

cstl::Event1<FlashInstance*>& FlashInstance::destroyingEvent() {
    static cstl::Event1<FlashInstance*> event;
    return event;
}

// An instance that fails _initialise is destroyed here like any other, so the destructor has to
// cope with a missing _life or state block.
std::unique_ptr<FlashInstance> FlashInstance::create(MovieFile const& file) {
    std::unique_ptr<FlashInstance> instance(file.getChecked() ? new (std::nothrow) FlashInstance(file)
                                                              : nullptr);
    return instance && instance->_initialise() ? std::move(instance) : nullptr;
}

// The state size is rounded up to whole words: 9 bytes take (9 + 7) / 8 = 2 words of 8. The arrays
// are sized from _data, which must therefore be declared before them. The count raised here is
// lowered by the destructor, also when _initialise fails.
FlashInstance::FlashInstance(MovieFile const& file)
    : _file(file),
      _data(*file.get()),
      _stateWords(mem::defaultPool(), (_data.stateSize + sizeof(uintptr_t) - 1) / sizeof(uintptr_t)),
      _movieControllers(mem::defaultPool(), _data.movieControllers.size()),
      _labelControllers(mem::defaultPool(), _data.labelControllers.size()) {
    ++_data.instanceCount;
}

template <class Visit>
void FlashInstance::_forEachEntryCharacter(Visit visit) const {
    // The root is among them. A file may also offer scripts a character that no frame places.
    for (MovieControllerData const& controller : _data.movieControllers) {
        visit(*controller.movie);
    }
    for (LabelControllerData const& controller : _data.labelControllers) {
        visit(*controller.text);
    }
}

bool FlashInstance::_initialise() {
    // A movie may have no labels, so that array's size is compared with the data's. Having no
    // movie controller is a failure, since the root needs one.
    if (!_life || _stateWords.empty() || _movieControllers.empty() ||
        _labelControllers.size() != _data.labelControllers.size()) {
        return false;
    }
    _forEachEntryCharacter([this](Charaster const& character) { character.initState(_state()); });

    // Controllers and data are walked in step and so share their indices. The controller whose
    // movie is the root becomes _rootController, on which currentFrame and play rely.
    MovieController* controller = _movieControllers.begin();
    for (MovieControllerData const& data : _data.movieControllers) {
        controller->_instance = this;
        controller->_data = &data;
        controller->_state = _state();
        if (data.movie == _data.root) {
            _rootController = controller;
        }
        ++controller;
    }

    LabelController* label = _labelControllers.begin();
    for (LabelControllerData const& data : _data.labelControllers) {
        label->_label = data.label;
        label->_state = data.text->getState(_state());
        ++label;
    }
    // A label whose text gave no state makes the creation fail.
    return std::ranges::all_of(_labelControllers, [](LabelController const& each) { return each._state; });
}

FlashInstance::~FlashInstance() {
    {
        PlayerLock const lock;
        // So that the render thread, which may still be playing, reports no more ends.
        _playingControllers.clear();
        // All are flagged before the first listener is called, so a listener that reaches another
        // controller finds it flagged too.
        for (MovieController& controller : _movieControllers) {
            controller._givesWay = true;
        }
        for (MovieController& controller : _movieControllers) {
            controller._raise(controller._detachListener(), MovieEvent_AnimationInterrupted);
        }
    }
    destroyingEvent().emit(this);

    // Keeps update and render, which take the same lock, out of the remaining steps.
    PlayerLock const lock;
    if (_life) {
        _life->isOver = true;
    }
    if (prick::Pricker* const hitTester = prick::Pricker::instance()) {
        hitTester->forget(*this);
    }
    // Without a state block _initialise stopped before any initState, so there is nothing to
    // release.
    if (!_stateWords.empty()) {
        _forEachEntryCharacter([this](Charaster const& character) { character.releaseState(_state()); });
    }
    --_data.instanceCount;
}

void FlashInstance::update(float seconds) {
    // Listeners run under this lock and may destroy the instance, whose destructor takes it again,
    // so one thread must be able to hold it twice.
    PlayerLock const lock;
    _data.root->advance(_state(), seconds);

    // A play that a listener starts now waits for the next update, or one that ends at once could go on for
    // ever. The walk ends by itself when a listener destroys the instance.
    uint32_t remaining = _playingControllers.size();
    // Nothing after this loop may touch a member, as the instance may be gone.
    for (MovieController& controller : _playingControllers) {
        // With three playing at the start, a fourth that a listener adds stands at the end of the
        // list and meets 0 here.
        if (remaining-- == 0) {
            break;
        }
        controller._checkStopped();
    }
}

void FlashInstance::render() {
    PlayerLock const lock;
    rend::FastHUDRenderer& hud = *rend::FastHUDRenderer::instance();
    // The top byte is the alpha: 0x00FFFFFF draws no background, 0x80000000 does.
    if (_data.backgroundColor >> 24 != 0) {
        drawBackground(hud, _rect, _data.backgroundColor, _zCoord);
    }
    _data.root->render(_state(), buildRenderContext(hud, *this, _data.rect));
}

void FlashInstance::setRect(ScreenRect const& rect) {
    // Keeps render from reading a rectangle of which only some sides have changed.
    PlayerLock const lock;
    _rect = rect;
}

// A movie 320 pixels wide on a display of 1280 gets the width 0.25, so an x of 0.5 puts it from
// 0.375 to 0.625.
void FlashInstance::setPosition(float x, float y) {
    crt::ext::DisplayDescription const& screen = gfx::rhw::Device::instance()->getParameters();
    setRect(centeredOn(x, y, getOriginalMovieWidth() / static_cast<float>(screen.width),
                       getOriginalMovieHeight() / static_cast<float>(screen.height)));
}

void FlashInstance::setPosition2(float x, float y) {
    setRect(centeredOn(x, y, _rect.width(), _rect.height()));
}

float FlashInstance::getOriginalMovieWidthUCS() const {
    return getOriginalMovieWidth() / static_cast<float>(gfx::rhw::Device::instance()->getViewport().width);
}

float FlashInstance::getOriginalMovieHeightUCS() const {
    return getOriginalMovieHeight() / static_cast<float>(gfx::rhw::Device::instance()->getViewport().height);
}

void FlashInstance::setZCoord(float z) {
    // The background takes its depth under the same lock, so a drawing in progress isn't
    // disturbed.
    PlayerLock const lock;
    _zCoord = z;
}

void FlashInstance::setScaleFontsByRect(bool scales) {
    PlayerLock const lock;
    _scalesFontsByRect = scales;
}

void FlashInstance::setCheckInput(bool checks) {
    // A change waits until a running update or render has finished.
    PlayerLock const lock;
    _checksInput = checks;
}

} // namespace swf
