/*
 * Keeps pointers to the registered type records in one fixed array and finds them by type id.
 * Registration appends and marks the array unsorted; the next lookup sorts it, then runs a binary
 * search. Nested layouts are packed one after another into a second fixed array that never gives
 * entries back, so the spans held by the records stay valid.
 */
#include "datacompile/ClassesTable.h"

#include "ovs/Log.h"

#include <algorithm>

namespace datacompile {
namespace {

constexpr char const* logChannel = "datacompile::ClassesTable";

// Plain zeroed storage, because types register before any constructor here could have run.
constinit TypeRecord* typesTable[ClassesTable::maxTypes] = {};
constinit size_t typesNum = 0;
constinit bool tableIsOptimized = false;

constinit NestedObject dtorEntries[ClassesTable::maxNestedObjects] = {};
constinit size_t dtorNum = 0;

std::span<TypeRecord*> types() {
    return {typesTable, typesNum};
}

rtti::TypeId idOf(TypeRecord const* record) {
    return record->info->typeId;
}

} // namespace

bool ClassesTable::registerType(TypeRecord& record) {
    // The array may be unsorted here, hence the linear search. A replacement has the same id, so
    // the order and the sorted flag still hold.
    if (auto const known = std::ranges::find(types(), idOf(&record), idOf); known != types().end()) {
        *known = record.isUntyped ? &record : *known;
        return true;
    }
    if (typesNum == maxTypes) {
        OVS_LOG_FATAL(logChannel) << "Too many types, not registering " << idOf(&record);
        return false;
    }
    typesTable[typesNum++] = &record;
    tableIsOptimized = false;
    return true;
}

TypeRecord* ClassesTable::findType(rtti::TypeId typeId) {
    sortTypes();
    auto const found = std::ranges::lower_bound(types(), typeId, {}, idOf);
    // The search stops at the first id not below the wanted one: among 10, 20 and 30, asking for
    // 25 lands on 30.
    if (found == types().end() || idOf(*found) != typeId) {
        OVS_LOG_ERROR(logChannel) << "Requested rtti record not found in table -  "
                                  << reinterpret_cast<void const*>(uintptr_t{typeId});
        return nullptr;
    }
    return *found;
}

void ClassesTable::sortTypes() {
    if (!tableIsOptimized) {
        std::ranges::sort(types(), {}, idOf);
        tableIsOptimized = true;
    }
}

void ClassesTable::resetObjectCounts() {
    for (TypeRecord* const record : types()) {
        record->objectCount = 0;
    }
}

bool ClassesTable::setLayout(TypeRecord& record, std::span<NestedObject const> nested) {
    // `dtorNum` never passes the maximum, so the subtraction can't wrap. With 10000 entries used,
    // 240 more fit; 241 are refused before anything changes.
    if (nested.size() > maxNestedObjects - dtorNum) {
        return false;
    }
    std::ranges::copy(nested, dtorEntries + dtorNum);
    record.nested = {dtorEntries + dtorNum, nested.size()};
    dtorNum += nested.size();
    // Copies the parts' flags as they stand now; later changes to a part's record don't reach this
    // one.
    for (NestedObject const& part : nested) {
        record.phaseMask |= part.type->phaseMask;
        record.hasValidators |= part.type->validator != nullptr;
        record.hasDestructors |= part.type->destructor != nullptr;
    }
    return true;
}

void init() {
    ClassesTable::sortTypes();
}

} // namespace datacompile
