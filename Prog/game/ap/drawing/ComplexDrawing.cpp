/*
 * Passes each call on to a group of drawings that it took from the loose components and now owns.
 * The children share the group's point and report to it themselves, so the group needs no count of
 * those that have finished.
 */
#include "game/ap/drawing/ComplexDrawing.h"

#include "game/ap/LooseComponents.h"
#include "luax/Native.h"
#include "luax/TableIterator.h"

namespace ap::drawing {

ComponentPtr<ComplexDrawing> ComplexDrawing::create(luax::Object const& table, LooseComponents& loose) {
    luax::TableIterator pair(table);
    auto group = pair.isEnd() ? nullptr : makeComponent<ComplexDrawing>();
    // Values that are no loose drawings are skipped, so a table of nothing else gives an empty
    // group, not null. Once ten children are in, the remaining values stay loose.
    for (; group && !pair.isEnd() && !group->_children.full(); pair.next()) {
        IDrawing* const drawing = luax::toNative<IDrawing>(pair.value());
        if (ComponentPtr<IDrawing> child = drawing ? loose.take(*drawing) : nullptr) {
            group->_children.push_back(std::move(child));
        }
    }
    return group;
}

void ComplexDrawing::attach(ActionPoint* point) {
    // The children need the point too: they draw at its position and tell it when they end.
    IDrawing::attach(point);
    for (auto const& child : _children) {
        child->attach(point);
    }
}

void ComplexDrawing::appear() {
    for (auto const& child : _children) {
        child->appear();
    }
}

void ComplexDrawing::disappear() {
    for (auto const& child : _children) {
        child->disappear();
    }
    // With no child to report the end, the point would wait for it in vain.
    if (_children.empty()) {
        _reportFinished();
    }
}

void ComplexDrawing::render() {
    for (auto const& child : _children) {
        child->render();
    }
}

void ComplexDrawing::leaveScene() {
    for (auto const& child : _children) {
        child->leaveScene();
    }
}

float ComplexDrawing::getSize() const {
    float largest = 0;
    for (auto const& child : _children) {
        largest = std::max(largest, child->getSize());
    }
    return largest;
}

} // namespace ap::drawing
