#pragma once

#include "datacompile/TypeInfo.h"

namespace datacompile {

/// The types that images may hold. They register during static initialisation; after that the table belongs
/// to the thread that loads.
class ClassesTable {
public:
    static constexpr size_t maxTypes = 1024;
    static constexpr size_t maxNestedObjects = 10240;

    /// The record must be static. Of several with one id the first counts, except that an untyped container
    /// takes the place of its typed instances, which would refuse each other's elements. False when the table
    /// is full.
    static bool registerType(TypeRecord& record);

    /// Logs an error and gives null for an unknown id.
    static TypeRecord* findType(rtti::TypeId typeId);

    static void sortTypes();
    static void resetObjectCounts();

    /// Keeps the layout of a type for the rest of the run. False when there is no room for it.
    static bool setLayout(TypeRecord& record, std::span<NestedObject const> nested);
};

/// Readies the table for lookups. The game calls it before it loads anything.
void init();
inline void term() {}

} // namespace datacompile
