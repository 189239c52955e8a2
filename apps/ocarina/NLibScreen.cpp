/*
 * Measures the screen, scales lengths from a design size to it, and loads and resizes bitmaps.
 * InitScreenMetrics() has to run before the scaling methods, because they all multiply by the
 * `__dmScreen` that it fills in. The bitmap and text loaders do not depend on it.
 */
#include "apps/ocarina/NLib.h"

#include "platform/app/App.h"
#include "platform/app/AppResource.h"
#include "platform/media/Image.h"
#include "platform/system/SystemInfo.h"
#include "platform/ui/ControlAnimator.h"

#include <cmath>

namespace ocarina {

using Tizen::App::UiApp;

void NLib::InitScreenMetrics() {
    using Tizen::System::SystemInfo;
    constexpr int charactersPerLine = 30;
    // These values stand for any dimension that the queries below do not write.
    __dmScreen = {720, 1280};
    SystemInfo::GetValue(SystemInfo::ScreenWidth, __dmScreen.width);
    SystemInfo::GetValue(SystemInfo::ScreenHeight, __dmScreen.height);
    // A screen 720 wide gives a size of 24.
    __fontSizeNormal = __dmScreen.width / charactersPerLine;
}

float NLib::ScaleX(float length, float designWidth) {
    // At a screen width of 720, a length of 240 in a 480 design becomes 360.
    return length / designWidth * static_cast<float>(__dmScreen.width);
}

float NLib::ScaleY(float length, float designHeight) {
    return length / designHeight * static_cast<float>(__dmScreen.height);
}

Rectangle NLib::ScaleRect(Rectangle const& rectangle, float designWidth, float designHeight) {
    auto const across = [=](int length) {
        return static_cast<int>(ScaleX(static_cast<float>(length), designWidth));
    };
    auto const down = [=](int length) {
        return static_cast<int>(ScaleY(static_cast<float>(length), designHeight));
    };
    // Each number is truncated by itself: an x of 5 in a 480 design is 7.5 on a screen 720 wide
    // and becomes 7.
    return {across(rectangle.x), down(rectangle.y), across(rectangle.width), down(rectangle.height)};
}

Point NLib::ScalePoint480x800(Point point) {
    // The casts pick the double overloads; a plain int would be ambiguous between float and
    // double.
    return {static_cast<int>(ScaleX480(static_cast<double>(point.x))),
            static_cast<int>(ScaleY800(static_cast<double>(point.y)))};
}

Dimension NLib::ScaleDimension480x800(Dimension size) {
    auto const [width, height] = ScalePoint480x800({size.width, size.height});
    return {width, height};
}

Rectangle NLib::GetInflatedBounds(Control const* control, float ratio) {
    // Without a control, a small rectangle at the origin stands in, so callers need no null check
    // of their own.
    Rectangle const bounds = control ? control->GetBounds() : Rectangle{0, 0, 10, 10};
    // The height sets the margin on all four sides: a height of 80 and a ratio of 0.25 add 20 to
    // each.
    return Inflate(bounds, static_cast<int>(static_cast<float>(bounds.height) * ratio));
}

float NLib::GetDistance(Point a, Point b) {
    return static_cast<float>(std::hypot(a.x - b.x, a.y - b.y));
}

void NLib::AnimateMove(Control& control, Point from, Point to, int milliseconds) {
    using namespace Animations;
    // A hidden control is shown first, so that the move can be seen.
    control.SetShowState(true);
    control.GetControlAnimator()->StartUserAnimation(
        AnimationTarget::Position, PointAnimation{from, to, milliseconds, AnimationInterpolator::Linear});
}

std::unique_ptr<Bitmap> NLib::LoadBitmap(String const& fileName) {
    return UiApp::GetInstance()->GetAppResource()->GetBitmapN(fileName);
}

std::unique_ptr<Bitmap> NLib::DecodeBitmap(String const& fileName) {
    return Image().DecodeN(UiApp::GetAppResourcePath() + fileName, PixelFormat::Argb8888);
}

std::unique_ptr<Bitmap> NLib::ResizeBitmap(Bitmap& source, Dimension size) {
    auto resized = std::make_unique<Bitmap>();
    // Leaves before either bitmap is locked, so there is nothing to unlock on this path.
    if (source.IsEmpty() || IsFailed(resized->Construct(size))) {
        return nullptr;
    }
    Dimension const sourceSize = source.GetSizeInPixels();
    auto const sourcePixels = source.Lock();
    auto pixel = resized->Lock().begin();
    for (int y = 0; y < size.height; ++y) {
        // The division must come before the multiplication by the width, so that the offset is the
        // start of a whole row. With 3 source rows of 4 pixels and 2 target rows, y = 1 takes row
        // 1 at offset 4. Columns are picked the same way below, and both bitmaps are taken to hold
        // their rows without gaps.
        auto const row = sourcePixels.subspan(y * sourceSize.height / size.height * sourceSize.width);
        for (int x = 0; x < size.width; ++x) {
            *pixel++ = row[x * sourceSize.width / size.width];
        }
    }
    resized->Unlock();
    source.Unlock();
    return resized;
}

result NLib::GetResourceString(String const& id, String& text) {
    return UiApp::GetInstance()->GetAppResource()->GetString(id, text);
}

} // namespace ocarina
