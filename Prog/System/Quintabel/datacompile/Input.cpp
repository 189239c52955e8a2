/*
 * Builds the objects of a block in place and settles the checks that had to wait for other blocks.
 * The first object of a type is built under a survey, which collects the parts it records and
 * hands them to the ClassesTable as the layout of the type. The deferred checks need these
 * layouts, so finishChecks must come after the last build.
 */
#include "datacompile/Input.h"

#include "cstl/VectorFixArray.h"
#include "datacompile/ClassesTable.h"

#include <bit>

namespace datacompile {

/// The parts that one object has recorded so far.
struct Input::Survey {
    static constexpr uint32_t maxParts = 1024;

    std::byte const* object;
    cstl::VectorFixArray<NestedObject, maxParts> parts;
};

void Input::build(ClassBlock const& block) {
    TypeRecord& type = *block.type;
    _currentClass = type.info->typeId;
    size_t built = 0;
    if (!type.isLayoutKnown()) {
        _buildFirstOfType(block);
        built = 1;
    }
    // Of 10 objects of a new type, 9 are left to build here; of a known type, all 10. If the
    // survey gave no layout, the rest stay unbuilt.
    if (type.creator && type.isLayoutKnown()) {
        type.creator(block.object(built), block.objectCount() - built, *this);
    }
    _currentClass = 0;
}

void Input::finishChecks() {
    // Checks that follow pointers read the containers they lead to, so the first round must have
    // accepted those pointers. A failure here is reported with class 0, as no class is being
    // built.
    for (bool const followsPointers : {false, true}) {
        for (PendingCheck const& check : _pendingChecks) {
            if (!_problem && check.followsPointers == followsPointers) {
                require(check.isMet(_directory, check.first, check.count), badPointer);
            }
        }
    }
    _pendingChecks.clear();
}

void* Input::_stringTarget(void const* slot, size_t unitSize) {
    void* const text = _decode(slot);
    if (!text || _problem) {
        return nullptr;
    }
    // Only plain data is sure to keep its terminator while the objects are built.
    ClassBlock const* const block = _directory.blockAt(text);
    auto unit = reinterpret_cast<uintptr_t>(text);
    if (block && block->isPlainData() && unit % unitSize == 0) {
        // Whatever starts before it ends there at the latest, so that no part of a text is searched twice.
        uintptr_t& lastTerminator = block->lastTerminators[std::countr_zero(unitSize)];
        // In a block that holds "abc" and "de", a search from offset 0 stops at 3. A later pointer
        // to 2 is accepted at once, while one to 4 searches on to 6.
        if (unit <= lastTerminator) {
            return text;
        }
        constexpr uint32_t terminator = 0;
        for (; block->begin + block->size - unit >= unitSize; unit += unitSize) {
            if (std::memcmp(reinterpret_cast<void const*>(unit), &terminator, unitSize) == 0) {
                lastTerminator = unit;
                return text;
            }
        }
    }
    _fail("a text is out of range or has no end");
    return nullptr;
}

void Input::_buildFirstOfType(ClassBlock const& block) {
    TypeRecord& type = *block.type;
    Survey survey{block.object(0), {}};
    _survey = &survey;
    if (type.creator) {
        type.creator(block.object(0), 1, *this);
    }
    // A type that doesn't record itself is added as its own last part, so its layout isn't left
    // empty.
    if (survey.parts.empty() || survey.parts.back().type != type.info) {
        _noteNested(*type.info, survey.object);
    }
    _survey = nullptr;
    bool const isKept = survey.parts.back().type == type.info && ClassesTable::setLayout(type, survey.parts);
    require(isKept, "too many nested objects");
}

void Input::_noteNested(TypeInfo const& type, void const* object) {
    auto const offset = static_cast<std::byte const*>(object) - _survey->object;
    _survey->parts.push_back({&type, static_cast<uint32_t>(offset)});
}

void Input::_fail(char const* problem) {
    if (!_problem) {
        _problem = problem;
        _problemClass = _currentClass;
    }
}

} // namespace datacompile
