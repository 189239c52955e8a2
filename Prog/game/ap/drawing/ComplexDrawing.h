#pragma once

#include "cstl/VectorFixArray.h"
#include "game/ap/drawing/IDrawing.h"

namespace ap {
class LooseComponents;
}

namespace ap::drawing {

/// Several drawings that act as one. The point moves on as soon as the first of them has finished.
class ComplexDrawing final : public IDrawing {
public:
    static constexpr uint32_t maxChildren = 10;

    /// Takes over the table's values, as far as they are loose drawings and there is room. Null for a table
    /// without values.
    static ComponentPtr<ComplexDrawing> create(luax::Object const& table, LooseComponents& loose);

    void attach(ActionPoint* point) override;
    ComponentCode getCode() const override { return PD_COMPLEX; }
    void appear() override;
    void disappear() override;
    void render() override;
    void leaveScene() override;
    /// That of the largest.
    float getSize() const override;

private:
    cstl::VectorFixArray<ComponentPtr<IDrawing>, maxChildren> _children;
};

} // namespace ap::drawing
