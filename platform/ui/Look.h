#pragma once

#include "platform/graphics/Painter.h"

/// The colours and sizes that the platform's controls have unless they are given others.
namespace platform::look {

inline constexpr Color background{18, 22, 30};
inline constexpr Color surface{36, 42, 54};
inline constexpr Color raised{66, 75, 93};
inline constexpr Color accent{38, 132, 222};
inline constexpr Color text{255, 255, 255};
inline constexpr Color dimText{200, 207, 219};
/// Laid over what is behind a popup.
inline constexpr Color shade{0, 0, 0, 140};

/// The screen in the units of the layout.
Rectangle screenBounds();
Point toLayout(Point screenPixel);
/// A length that suits a screen whose shorter side is 720, for this one.
int scaled(int length);

Dimension corner();
TextStyle textStyle(HorizontalAlignment alignment);
/// What `color` turns into under a finger.
Color pressed(Color color);

} // namespace platform::look
