/*
 * Checks a loaded project table by table and makes it the current one only if all of them pass.
 * The nodes are linked only once every entry is known to be present and in its place. A project
 * that fails has its first faulty table named in the log, and the one installed before it stays
 * current.
 */
#include "sound2/data/SoundProject.h"

#include "datacompile/AutoRegister.h"
#include "ovs/Log.h"
#include "sound2/LogChannels.h"

DATACOMPILE_REGISTER(sound2::SoundProject);

namespace sound2 {

using std::ranges::all_of;

SoundProject::SoundProject(datacompile::Input& in)
    : paths(in),
      gameParameters(in),
      curves(in),
      sequenceIds(in),
      buses(in),
      busCurveBlocks(in),
      nodeCurveBlocks(in),
      nodeDefaults(in),
      mixers(in),
      blendContainers(in),
      randomSequenceContainers(in),
      sounds(in),
      nodes(in),
      events(in),
      actions(in),
      effects(in) {
    in.record(this);
}

bool SoundProject::install(uint32_t soundCount) {
    if (char const* const table = _findFaultyTable(soundCount)) {
        OVS_LOG_ERROR(engineChannel) << "Sound project is damaged: invalid " << table;
        return false;
    }
    _current = this;
    return true;
}

void SoundProject::uninstall() {
    _current = nullptr;
}

char const* SoundProject::_findFaultyTable(uint32_t soundCount) const {
    auto const isValid = [this](auto const& entry) { return _isValid(entry); };
    auto const hasItsActions = [this](SoundEvent const& event) {
        return event.actionsBegin <= event.actionsEnd && event.actionsEnd <= actions.size();
    };
    // The list is filled in order and in full before any result is read, so later tables are
    // checked, and may log, even after a fault in an earlier one.
    std::pair<char const*, bool> const checks[] = {
        {"nodes",
         _areNodesValid(soundCount) && all_of(nodes, [this](AudioNode* node) { return node->link(*this); })},
        {"curve blocks", all_of(nodeCurveBlocks, isValid)},
        {"buses", all_of(buses, isValid)},
        {"events", all_of(events, hasItsActions)},
        {"actions", all_of(actions, isValid)},
    };
    for (auto const& [table, isGood] : checks) {
        if (!isGood) {
            return table;
        }
    }
    return nullptr;
}

bool SoundProject::_areNodesValid(uint32_t soundCount) const {
    uint32_t id = 0;
    // A parent must be an earlier node of the table, which rules out cycles.
    auto const isEarlierNode = [&](AudioNode const& other) {
        // The id is tested before `node` uses it as an index. The address must match as well, so a
        // stray node that merely bears a valid id is refused.
        return other.id() >= 1 && other.id() < id && &node(other.id()) == &other;
    };
    // Ids start at 1 and follow the table's order, which the counter relies on. The size limit
    // keeps every node id below 0x8000, where bus ids start.
    return nodes.size() < Action::firstBusId && all_of(nodes, [&](AudioNode const* entry) {
               ++id;
               return entry && entry->id() == id && (!entry->parent || isEarlierNode(*entry->parent)) &&
                      entry->defaultSettingsIndex < nodeDefaults.size() &&
                      (entry->curvesBlockIndex == AudioNode::noCurves ||
                       entry->curvesBlockIndex < nodeCurveBlocks.size()) &&
                      entry->fits(soundCount);
           });
}

bool SoundProject::_isValid(Action const& action) const {
    uint32_t const target = action.instanceNodeId();
    // Target 0 means all nodes and passes even with an empty node table. With three buses, 0x8002
    // is accepted and 0x8003 is not.
    bool const hasTarget =
        target < Action::firstBusId ? target <= nodes.size() : target - Action::firstBusId < buses.size();
    bool const isValid = hasTarget && action.kind() < Action::Invalid && action.shape() < shapeCount &&
                         action.delayMin <= action.delayMax && action.fadeMin <= action.fadeMax;
    if (!isValid) {
        OVS_LOG_ERROR(engineChannel) << "Sound action " << &action - actions.begin() << " ("
                                     << action.kindName() << ") can't be run";
    }
    return isValid;
}

bool SoundProject::_isValid(AudioBus const& bus) const {
    return all_of(bus.effects, [this](uint16_t effect) {
        return effect == AudioBus::noEffect || (effect < effects.size() && effects[effect]);
    });
}

bool SoundProject::_isValid(AudioNode::CurvesBlock const& block) const {
    return all_of(allProperties, [&](Property property) {
        uint32_t const range = block.rangeOf(property);
        // An empty range passes whatever its bounds are. The end of any other is exclusive, so it
        // may equal the size.
        return block.begin(range) >= block.end(range) || block.end(range) <= curves.size();
    });
}

} // namespace sound2
