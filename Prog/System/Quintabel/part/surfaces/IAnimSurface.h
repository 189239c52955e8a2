#pragma once

namespace part {

class IEmitSurface;

/// An emit surface that an animation moves. A template stands still, and makes the instances that play.
class IAnimSurface {
public:
    /// A copy that plays a clip, once or in a loop; null when there is no such clip. The name's ASCII case
    /// is ignored, and null stands for the nameless clip or else the first. The template must outlive it.
    virtual IAnimSurface* instantiate(char const* clipName, bool isLooping) const = 0;
    /// Frees an instance. Both do nothing to a template.
    virtual void destroyInstance() = 0;
    virtual void update(float dt) = 0;

    virtual IEmitSurface* asEmitSurface() = 0;

protected:
    ~IAnimSurface() = default;
};

} // namespace part
