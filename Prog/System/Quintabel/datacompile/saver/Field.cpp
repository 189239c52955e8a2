/*
 * Lays out trees of field descriptions as a target's compiler would. `Field::write` pads, notes
 * the position and lets the field write its contents, which for arrays and objects means writing
 * their parts the same way. Pointers go out as zeros and are collected in the pass, because their
 * values depend on positions that may not be known until all fields are written.
 */
#include "datacompile/saver/Field.h"

#include "datacompile/ImageFormat.h"

namespace datacompile::detail {

void Field::write(WritePass& pass, Role role) {
    pass.writer.align(alignment(pass.platform));
    // Noted after the padding, so that pointers to the field lead to its first byte.
    _position = pass.writer.getPosition();
    _writeContents(pass, role);
}

uint32_t PlainField::alignment(Platform const& platform) const {
    // An 8-byte number is aligned to 4 where the target's largest alignment is 4.
    return std::min(_valueSize, platform.largestAlignment);
}

void PlainField::_writeContents(WritePass& pass, Role) {
    // Single bytes have no byte order, so the whole run goes out in one call.
    if (_valueSize == 1) {
        pass.writer.writeBytes(_values, _count);
        return;
    }
    for (size_t index = 0; index < _count; ++index) {
        pass.writer.writeValue(static_cast<std::byte const*>(_values) + index * _valueSize, _valueSize);
    }
}

void PointerField::setTarget(Field const* target, uint32_t offset) {
    _target = target;
    _offset = offset;
}

uint32_t PointerField::storedValue() const {
    // The value is relative to the pointer's own position: a target at 100 with offset 8, seen
    // from a pointer at 40, gives 68. For a target that lies earlier the subtraction wraps around,
    // and the mask then cuts the result to the stored bits.
    return _target ? (_target->position() + _offset - position()) & format::pointerMask : 0;
}

void PointerField::_writeContents(WritePass& pass, Role) {
    pass.pointers.push_back(this);
    pass.writer.writeZeros(pass.platform.pointerSize);
}

// The child must already have a parent. Only the owning `unique_ptr` moves, so the child keeps its
// address, and pointers and live-object entries that name it remain valid. A base is not among its
// parent's `_children`, so the search misses it and nothing changes.
void AggregatorField::adopt(Field& child) {
    AggregatorField* const parent = child._parent;
    auto const place = std::ranges::find(parent->_children, &child, &std::unique_ptr<Field>::get);
    if (parent == this || place == parent->_children.end()) {
        return;
    }
    if (auto* const array = parent->as<ArrayField>()) {
        ++array->_adoptedCount;
    }
    child._parent = this;
    _children.push_back(std::move(*place));
    parent->_children.erase(place);
}

void AggregatorField::reset() {
    Field::reset();
    std::ranges::for_each(_children, [](auto const& child) { child->reset(); });
}

uint32_t ArrayField::alignment(Platform const& platform) const {
    // The first element speaks for all of them; an empty array asks for no padding.
    return _children.empty() ? 1 : _children.front()->alignment(platform);
}

void ArrayField::_writeContents(WritePass& pass, Role role) {
    pass.listener.onArray();
    for (auto const& element : _children) {
        element->write(pass, role);
    }
}

void ObjectField::reset() {
    AggregatorField::reset();
    std::ranges::for_each(_bases, [](auto const& base) { base->reset(); });
}

void ObjectField::_join(LiveObjects& liveObjects) {
    // Must pass on the live objects first, as parts added later register through them.
    AggregatorField::_join(liveObjects);
    if (_object) {
        // When the same object and type are described twice, the first description stays the one
        // that is found.
        liveObjects.try_emplace({_object, _typeId}, this);
    }
}

uint32_t ObjectField::alignment(Platform const& platform) const {
    uint32_t result = std::max(_declaredAlignment, _needsVirtualTable() ? platform.virtualAlignment : 1);
    for (auto const& base : _bases) {
        result = std::max(result, base->alignment(platform));
    }
    for (auto const& member : _children) {
        // Array members do not raise the object's alignment, though each array is still aligned
        // when it is written itself.
        if (member->kind() != Kind::array) {
            result = std::max(result, member->alignment(platform));
        }
    }
    return result;
}

void ObjectField::_writeContents(WritePass& pass, Role role) {
    using enum Platform::VirtualTablePlace;
    Platform const& platform = pass.platform;
    auto const writePlaceholder = [&] {
        pass.writer.align(platform.pointerAlignment());
        pass.writer.writeBytes(format::virtualTablePlaceholder, platform.pointerSize);
    };

    pass.listener.onObject(_object, position(), _typeId);
    std::vector<ObjectField*> const bases = _orderedBases(platform.baseOrder);
    // Any base with a virtual table already brings a placeholder that this object shares.
    if (platform.virtualTablePlace == beforeBases && _needsVirtualTable() && !_inheritsVirtualTable()) {
        writePlaceholder();
    }
    for (ObjectField* const base : bases) {
        base->write(pass, Role::base);
    }
    // Here only the first base can share its placeholder. If the first has no table but the second
    // does, the object still gets one of its own, after all bases.
    if (platform.virtualTablePlace == afterBases && _needsVirtualTable() &&
        (bases.empty() || !bases.front()->_needsVirtualTable())) {
        writePlaceholder();
    }
    for (auto const& member : _children) {
        member->write(pass, Role::member);
    }
    if (_hasTailPadding(platform.tailPadding, role)) {
        pass.writer.align(alignment(platform));
    }
}

bool ObjectField::_inheritsVirtualTable() const {
    return std::ranges::any_of(_bases, &ObjectField::_needsVirtualTable);
}

std::vector<ObjectField*> ObjectField::_orderedBases(Platform::BaseOrder order) const {
    using enum Platform::BaseOrder;
    std::vector<ObjectField*> bases;
    // For such a target the bases are left out of the output altogether.
    if (order == none) {
        return bases;
    }
    for (auto const& base : _bases) {
        bases.push_back(base.get());
    }
    auto const firstVirtual = std::ranges::find_if(bases, &ObjectField::_needsVirtualTable);
    // Take bases P, V1, Q, V2, of which V1 and V2 have virtual tables. `virtualFirst` gives V1,
    // V2, P, Q, while `firstVirtualFirst` moves just one and gives V1, P, Q, V2.
    if (order == virtualFirst) {
        std::ranges::stable_partition(bases, &ObjectField::_needsVirtualTable);
    } else if (order == firstVirtualFirst && firstVirtual != bases.end()) {
        std::rotate(bases.begin(), firstVirtual, firstVirtual + 1);
    }
    return bases;
}

// Decides whether an object's size is rounded up to its alignment. A 4-byte number and a single
// byte end at 5: with padding the next field starts at 8 or later, without it a following byte
// lands at 5.
bool ObjectField::_hasTailPadding(Platform::TailPadding padding, Role role) const {
    switch (padding) {
    case Platform::TailPadding::exceptVirtualMembers:
        return role != Role::member || !_needsVirtualTable();
    case Platform::TailPadding::topLevelOnly:
        return role == Role::topLevel;
    case Platform::TailPadding::always:
        break;
    }
    return true;
}

} // namespace datacompile::detail
