#pragma once

#include "datacompile/saver/ISaverPackingListener.h"
#include "datacompile/saver/Platform.h"
#include "datacompile/saver/PlatformWriter.h"

#include <map>
#include <memory>
#include <vector>

/// Descriptions of live data, from which a `Saver` lays it out for a target. They form trees, in which a
/// parent makes and owns its children. The data must stay as it is until it has been written.
namespace datacompile::detail {

class AggregatorField;
class ObjectField;
class PointerField;

/// The type tells an object from its first base or member, which share its address.
using LiveObjects = std::map<std::pair<void const*, rtti::TypeId>, ObjectField*>;

/// One run over the fields of an image.
struct WritePass {
    Platform const& platform;
    IPlatformWriter& writer;
    ISaverPackingListener& listener;
    /// The pointers written so far, whose values are filled in at the end.
    std::vector<PointerField const*> pointers = {};
};

class Field {
public:
    enum class Kind { pointer, array, object, plain };

    /// How a field occurs, which some targets' tail padding depends on.
    enum class Role { topLevel, base, member };

    static constexpr uint32_t notWritten = ~0u;

    Field(Field const&) = delete;
    Field& operator=(Field const&) = delete;
    virtual ~Field() = default;

    virtual Kind kind() const = 0;

    /// The field as a `T`, or null when it is none.
    template <class T>
    T* as() {
        return dynamic_cast<T*>(this);
    }

    /// For an array, that of its elements; 0 for plain data.
    virtual rtti::TypeId typeId() const { return 0; }
    virtual uint32_t alignment(Platform const& platform) const = 0;

    /// Forgets what the latest pass found out about the field and its parts.
    virtual void reset() { _position = notWritten; }

    /// Pads to the field's alignment and writes it.
    void write(WritePass& pass, Role role);

    /// Where the latest pass put the field.
    uint32_t position() const { return _position; }

protected:
    Field() = default;

    virtual void _writeContents(WritePass& pass, Role role) = 0;

private:
    friend AggregatorField;

    /// Makes the field part of an image.
    virtual void _join(LiveObjects& /*liveObjects*/) {}

    AggregatorField* _parent = nullptr;
    uint32_t _position = notWritten;
};

/// Consecutive numbers of 1, 2, 4 or 8 bytes. Runs of single bytes are never reordered.
class PlainField final : public Field {
public:
    template <class T>
    explicit PlainField(T const* values, size_t count = 1)
        : _values(values), _valueSize(sizeof(T)), _count(count) {
        static_assert(std::is_arithmetic_v<T> || std::is_enum_v<T>);
    }

    Kind kind() const override { return Kind::plain; }
    uint32_t alignment(Platform const& platform) const override;

private:
    void _writeContents(WritePass& pass, Role role) override;

    void const* _values;
    uint32_t _valueSize;
    size_t _count;
};

/// A pointer to `offset` bytes into another field of the image, or null.
class PointerField final : public Field {
public:
    explicit PointerField(Field const* target = nullptr, uint32_t offset = 0)
        : _target(target), _offset(offset) {}

    /// For a target that is described later than the pointer.
    void setTarget(Field const* target, uint32_t offset = 0);

    Kind kind() const override { return Kind::pointer; }
    uint32_t alignment(Platform const& platform) const override { return platform.pointerAlignment(); }

    /// False for a target that is not part of the image.
    bool isResolved() const { return !_target || _target->position() != notWritten; }
    uint32_t storedValue() const;

private:
    void _writeContents(WritePass& pass, Role role) override;

    Field const* _target;
    uint32_t _offset;
};

/// A field that consists of others.
class AggregatorField : public Field {
public:
    /// Appends a child: a member of an object, or an element of an array.
    template <class Child, class... Args>
    Child& add(Args&&... args) {
        return _addTo<Child>(_children, std::forward<Args>(args)...);
    }

    /// Takes a child from its parent, or an object from the top level of the image, and appends it here.
    /// Pointers to it stay good. A base stays with its object.
    void adopt(Field& child);

    std::vector<std::unique_ptr<Field>> const& children() const { return _children; }
    void reset() override;

protected:
    explicit AggregatorField(LiveObjects* liveObjects) : _liveObjects(liveObjects) {}

    template <class Part, class List, class... Args>
    Part& _addTo(List& list, Args&&... args) {
        list.push_back(std::make_unique<Part>(std::forward<Args>(args)...));
        Field& part = *list.back();
        part._parent = this;
        part._join(*_liveObjects);
        return static_cast<Part&>(part);
    }

    void _join(LiveObjects& liveObjects) override { _liveObjects = &liveObjects; }

    std::vector<std::unique_ptr<Field>> _children;

private:
    LiveObjects* _liveObjects;
};

/// Equal elements, one after the other.
class ArrayField final : public AggregatorField {
public:
    /// Only the top level of an image starts with its live objects; its parts get to know them from there.
    explicit ArrayField(LiveObjects* liveObjects = nullptr) : AggregatorField(liveObjects) {}

    Kind kind() const override { return Kind::array; }
    rtti::TypeId typeId() const override { return _children.empty() ? 0 : _children.front()->typeId(); }
    uint32_t alignment(Platform const& platform) const override;

    /// How many elements have become parts of other fields.
    uint32_t adoptedCount() const { return _adoptedCount; }

private:
    friend AggregatorField;

    void _writeContents(WritePass& pass, Role role) override;

    uint32_t _adoptedCount = 0;
};

/// An object with its bases and members.
class ObjectField final : public AggregatorField {
public:
    enum class VirtualTable { none, declared };

    ObjectField(void const* object, rtti::TypeId typeId, uint32_t declaredAlignment = 1,
                VirtualTable virtualTable = VirtualTable::none)
        : AggregatorField(nullptr),
          _object(object),
          _typeId(typeId),
          _declaredAlignment(declaredAlignment),
          _virtualTable(virtualTable) {}

    /// Appends a base; the arguments are those of the constructor.
    template <class... Args>
    ObjectField& addBase(Args&&... args) {
        return _addTo<ObjectField>(_bases, std::forward<Args>(args)...);
    }

    Kind kind() const override { return Kind::object; }
    rtti::TypeId typeId() const override { return _typeId; }
    uint32_t alignment(Platform const& platform) const override;
    void reset() override;

private:
    void _join(LiveObjects& liveObjects) override;
    void _writeContents(WritePass& pass, Role role) override;

    bool _needsVirtualTable() const {
        return _virtualTable == VirtualTable::declared || _inheritsVirtualTable();
    }
    bool _inheritsVirtualTable() const;
    std::vector<ObjectField*> _orderedBases(Platform::BaseOrder order) const;
    bool _hasTailPadding(Platform::TailPadding padding, Role role) const;

    void const* _object;
    rtti::TypeId _typeId;
    uint32_t _declaredAlignment;
    VirtualTable _virtualTable;
    std::vector<std::unique_ptr<ObjectField>> _bases;
};

} // namespace datacompile::detail
