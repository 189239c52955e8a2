#pragma once

#include "fs/object_saver/FieldInfo.h"

namespace fs::object_saver {

/// Something that consists of fields. Write every aggregate first, then call `fixUpFields` on each.
class AggregateInfo : public FieldChain {
public:
    virtual ~AggregateInfo() = default;

    virtual uint32_t getAlignment(PlatformInfo const& platform) const;

    /// Writes the fields at the writer's position, and pads the end to the aggregate's alignment.
    virtual bool write(IObjWriter& writer);
};

class ObjectInfo final : public AggregateInfo {
public:
    explicit ObjectInfo(bool hasVirtualTable = false) : _hasVirtualTable(hasVirtualTable) {}

    bool hasVirtualTable() const { return _hasVirtualTable; }

    /// Empty until the object has been written.
    std::optional<uint64_t> getPosition() const { return _position; }

    bool write(IObjWriter& writer) override;

private:
    bool _hasVirtualTable;
    std::optional<uint64_t> _position;
};

/// Its fields are the elements.
class ArrayInfo final : public AggregateInfo {};

/// Its fields are the units that hold the bits.
class BitFieldInfo final : public AggregateInfo {};

/// Stored as its first member, filled up with zeros to the size of its largest.
class UnionInfo final : public AggregateInfo {
public:
    uint32_t getAlignment(PlatformInfo const& platform) const override { return _firstAlignment(platform); }
    bool write(IObjWriter& writer) override;
};

/// Owns descriptions, so that they can refer to each other freely.
class DescriptionStore {
public:
    template <class Aggregate, class... Args>
    Aggregate& create(Args&&... args) {
        return static_cast<Aggregate&>(
            *_aggregates.emplace_back(std::make_unique<Aggregate>(std::forward<Args>(args)...)));
    }

    void clear() { _aggregates.clear(); }

private:
    std::vector<std::unique_ptr<AggregateInfo>> _aggregates;
};

} // namespace fs::object_saver
