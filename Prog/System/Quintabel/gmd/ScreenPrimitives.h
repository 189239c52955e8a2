#pragma once

#include "gmd/Mixins.h"
#include "gmd/Primitive.h"

namespace gfx::tex {
class Texture;
}

// The shapes that lie on the screen, in front of everything. "gmd/Text.h" has one more.
namespace gmd {

class LineUcs final : public PrimitiveBase<LineUcs>,
                      public PrimitiveColorMixin<LineUcs>,
                      public Primitive2PointsUcsMixin<LineUcs> {
public:
    void draw(cam::Camera* camera) override;
};

/// Its size is its radius, as a fraction of the viewport's height.
class Circle final : public PrimitiveBase<Circle>,
                     public PrimitiveColorMixin<Circle>,
                     public PrimitivePointSizeUcsMixin<Circle> {
public:
    void draw(cam::Camera* camera) override;
};

/// A circle whose centre and radius are in pixels.
class CircleScreen final : public PrimitiveBase<CircleScreen>,
                           public PrimitiveColorMixin<CircleScreen>,
                           public PrimitivePointSizeUcsMixin<CircleScreen> {
public:
    void draw(cam::Camera* camera) override;
};

/// An outline, unless it is solid.
class Rect final : public PrimitiveBase<Rect>,
                   public PrimitiveColorMixin<Rect>,
                   public Primitive2PointsUcsMixin<Rect>,
                   public PrimitiveSolidMixin<Rect> {
public:
    void draw(cam::Camera* camera) override;
};

/// A whole texture, tinted by the colour; just the colour while there is none.
class TexturedRect final : public PrimitiveBase<TexturedRect>,
                           public PrimitiveColorMixin<TexturedRect>,
                           public Primitive2PointsUcsMixin<TexturedRect> {
public:
    /// The texture stays its owner's, and is forgotten when that destroys it.
    TexturedRect* texture(gfx::tex::Texture* texture);

    void draw(cam::Camera* camera) override;

private:
    cstl::WeakPtr<gfx::tex::Texture> _texture;
};

} // namespace gmd
