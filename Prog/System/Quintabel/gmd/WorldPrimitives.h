#pragma once

#include "gmd/Mixins.h"
#include "gmd/Primitive.h"

// The wire shapes that stand in the world. "gmd/Mark.h" has one more primitive.
namespace gmd {

class Line3d final : public PrimitiveBase<Line3d>,
                     public PrimitiveColorMixin<Line3d>,
                     public PrimitiveZBufferMixin<Line3d>,
                     public Primitive2Points3dMixin<Line3d> {
public:
    void draw(cam::Camera* camera) override;
};

/// Its size is its radius.
class Sphere final : public PrimitiveBase<Sphere>,
                     public PrimitiveColorMixin<Sphere>,
                     public PrimitiveZBufferMixin<Sphere>,
                     public PrimitivePointSize3dMixin<Sphere> {
public:
    void draw(cam::Camera* camera) override;
};

/// Fills the box between its two points.
class Ellipsoid final : public PrimitiveBase<Ellipsoid>,
                        public PrimitiveColorMixin<Ellipsoid>,
                        public PrimitiveZBufferMixin<Ellipsoid>,
                        public Primitive2Points3dMixin<Ellipsoid> {
public:
    void draw(cam::Camera* camera) override;
};

/// Its edges run along the world's axes.
class Box final : public PrimitiveBase<Box>,
                  public PrimitiveColorMixin<Box>,
                  public PrimitiveZBufferMixin<Box>,
                  public Primitive2Points3dMixin<Box> {
public:
    void draw(cam::Camera* camera) override;
};

/// Its size is half an edge.
class Cube final : public PrimitiveBase<Cube>,
                   public PrimitiveColorMixin<Cube>,
                   public PrimitiveZBufferMixin<Cube>,
                   public PrimitiveSizeMixin<Cube>,
                   public PrimitiveTransform3dMixin<Cube> {
public:
    void draw(cam::Camera* camera) override;
};

/// A small cube, and the transform's x, y and z axes, which end in red, green and blue. Its size is their
/// length.
class Axes final : public PrimitiveBase<Axes>,
                   public PrimitiveColorMixin<Axes>,
                   public PrimitiveZBufferMixin<Axes>,
                   public PrimitiveSizeMixin<Axes>,
                   public PrimitiveTransform3dMixin<Axes> {
public:
    void draw(cam::Camera* camera) override;
};

/// Stands upright on its point. Its size is its radius.
class Cylinder final : public PrimitiveBase<Cylinder>,
                       public PrimitiveColorMixin<Cylinder>,
                       public PrimitiveZBufferMixin<Cylinder>,
                       public PrimitivePointSize3dMixin<Cylinder>,
                       public PrimitiveHeightMixin<Cylinder> {
public:
    void draw(cam::Camera* camera) override;
};

/// Stands upright on its point. Its size is the radius of its base.
class Cone final : public PrimitiveBase<Cone>,
                   public PrimitiveColorMixin<Cone>,
                   public PrimitiveZBufferMixin<Cone>,
                   public PrimitivePointSize3dMixin<Cone>,
                   public PrimitiveHeightMixin<Cone> {
public:
    void draw(cam::Camera* camera) override;
};

/// Its two points are the centres of its caps, and its size is its radius.
class Capsule final : public PrimitiveBase<Capsule>,
                      public PrimitiveColorMixin<Capsule>,
                      public PrimitiveZBufferMixin<Capsule>,
                      public Primitive2Points3dMixin<Capsule>,
                      public PrimitiveSizeMixin<Capsule> {
public:
    void draw(cam::Camera* camera) override;
};

} // namespace gmd
