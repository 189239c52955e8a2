/*
 * Feeds XML descriptions to the network reader and checks the nodes, events, transitions and
 * messages that result. Small helpers assemble the XML as strings, and the Reader fixture wraps it
 * in a network element, loads it against the puppet's clips and captures the log. Faults are told
 * apart by their message: some make the load return null, while others are reported and skipped.
 * Further cases cover filters, includes, and the network that is made from a clip set alone.
 */
#include "anim/Blend2MatchEventsNode.h"
#include "anim/FilterNode.h"
#include "anim/GlobalParameterHolder.h"
#include "anim/NodeMapping.h"
#include "anim/RandomContainerNode.h"
#include "anim/reader/LeafNodeReaders.h"
#include "anim/reader/LoadNetwork.h"
#include "anim/reader/NetworkReader.h"
#include "tests/anim/Puppet.h"
#include "tests/support/files/MountedFolder.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/memory/PoolBalance.h"

namespace anim::test {
namespace {

using std::string;

string param(string const& name, string const& value) {
    return "<param name='" + name + "' value='" + value + "'/>";
}

// The content goes in unescaped, so elements can be nested by passing the result of one helper to
// another.
string node(string const& type, string const& content, string const& attributes = "") {
    return "<blend_node type='" + type + "' " + attributes + ">" + content + "</blend_node>";
}

string play(string const& clip, string const& content = "", string const& attributes = "") {
    return node("animation", "<source name='" + clip + "'/>" + content, attributes);
}

string inputs(string const& first, string const& second) {
    return "<input1>" + first + "</input1><input2>" + second + "</input2>";
}

string machine(string const& content, string const& initial = "a") {
    return node("StateMachine", param("InitState", initial) + content);
}

string network(string const& content) {
    return "<anim_network>" + content + "</anim_network>";
}

/// "name start-end" for each event.
Names describeEvents(EventOwner const& owner) {
    Names texts;
    // An owner without events may have no list at all, and then the result is empty. Of an event
    // with several segments the first is shown.
    for (int32_t i = 0; owner.eventList && i < owner.eventList->count; ++i) {
        Event const& event = owner.eventList->events[i];
        texts.push_back(
            (testing::Message() << event.name << ' ' << event.segments->start << '-' << event.segments->end)
                .GetString());
    }
    return texts;
}

/// "from>to" for each transition.
Names describeTransitions(StateMachineNode const& states) {
    Names texts;
    for (State const& state : states.states) {
        for (Transition const& transition : state.transitions) {
            texts.push_back(state.name + string(">") + transition.target->name);
        }
    }
    return texts;
}

/// Reads descriptions over the puppet's clips.
struct Reader : testing::Test {
    static builder::ImageBytes clipSetImage() {
        Puppet puppet;
        // The clip set takes the mesh's place as the root, because the fixture asks the loaded
        // image for a ClipSet.
        puppet.image.setRoot(puppet.animation.addClipSet());
        return puppet.finish().write();
    }

    // Loads the content as the body of a network and returns its root, with the log as the failure
    // text if the load gives null. The reference belongs to the member loaded, so the next call
    // makes it dangle. A root of another type than Root makes the cast throw.
    template <class Root = Node>
    Root& read(string const& content) {
        loaded = reader.loadFromString(network(content).c_str(), context);
        if (!loaded) {
            builder::fail(log.text());
        }
        return dynamic_cast<Root&>(*loaded->root);
    }

    // The context below refers to the clip set inside this image, so the image has to be declared
    // first and destroyed last.
    LoadedImage image{clipSetImage()};
    ReadContext context{*image.root<ClipSet>(), nullptr, 2, 1};
    NetworkReader reader;
    std::unique_ptr<Network> loaded;
    support::LogCapture log;
};

// The text describes the same network as Puppet::finish, by other means where it can: a link to an
// id that is defined further down, a clip name in capitals, a flag taken from a parameter, and an
// exclude list in place of the filter that keeps the hip.
TEST_F(Reader, ADescriptionGivesTheSamePosesAsAnImage) {
    read(R"(
        <param name="speed" type="float" value="0.25"/>
        <param name="cycle" type="enum" value="loop"/>
        <blend_node type="statemachine">
          <param name="InitState" value="move"/>
          <state name="move">
            <blend_node type="Blend2">
              <param name="BlendWeight" value="#speed"/> <param name="BlendMode" value="blend"/>
              <input1><blend_node link="walking"/></input1>
              <input2>
                <blend_node type="Animation"><source name="RUN"/><param name="Playback" value="#cycle"/></blend_node>
              </input2>
            </blend_node>
          </state>
          <state name="greet">
            <blend_node type="Blend2">
              <param name="BlendWeight" value="0.5"/> <param name="BlendMode" value="BLEND"/>
              <input1><blend_node type="Filter">
                <exclude>arm red</exclude>
                <input1><blend_node type="Animation" id="walking">
                  <source name="walk"/><param name="Playback" value="loop"/>
                </blend_node></input1>
              </blend_node></input1>
              <input2><blend_node type="Filter">
                <include> arm
                          red </include>
                <input1><blend_node type="Animation"><source name="wave"/></blend_node></input1>
              </blend_node></input2>
            </blend_node>
          </state>
          <transition><source name="move"/><target name="greet"/><param name="MixTime" value="0.5"/></transition>
          <transition><source name="greet" event="done" auto_transition="1"/><target name="move"/></transition>
        </blend_node>)");
    EXPECT_EQ(log.text(), "");

    // The temporary Puppet lives until the end of this statement, so the loaded image must not
    // depend on it afterwards.
    LoadedImage const puppet(Puppet().finish());
    Network& stored = *puppet.root<mesh::Mesh>()->network;
    Player fromText(2, 1);
    Player fromImage(2, 1);
    for (int frame = 0; frame < 60; ++frame) {
        // The tries come at frames 5, 25 and 45, which are 1.4 seconds apart. "wave" ends after
        // one second and sends the machine back to "move", the state from which "greet" can be
        // entered again.
        if (frame % 20 == 5) {
            EXPECT_TRUE(loaded->tryTransition("greet") && stored.tryTransition("greet"));
        }
        fromText.step(*loaded, 0.07f);
        fromImage.step(stored, 0.07f);
        for (size_t bone = 0; bone < 2; ++bone) {
            EXPECT_EQ(fromText.pose->bones[bone].toMatrix(), fromImage.pose->bones[bone].toMatrix()) << frame;
        }
        EXPECT_EQ(fromText.pose->extras[0], fromImage.pose->extras[0]);
    }
}

TEST_F(Reader, BadDescriptionsFailWithTheirMessageAndLeakNothing) {
    // A '@' stands before the name of the element whose offset ends the message.
    string const weight = param("BlendWeight", "1");
    string const match = weight + param("EventName", "done");
    // A complete machine inside another one. Placed before a faulty element, it gives the reader
    // finished nodes that it has to release when the load fails.
    string const nested = machine("<state name='a'>" + machine("<state name='a'/>") + "</state>");
    string manyChoices;
    // These fill the container up to the 128 entries it takes, so that the one added in the case
    // below is too many.
    for (int i = 0; i < 128; ++i) {
        manyChoices += play("walk", "", "probability='1'");
    }
    std::pair<string, string> const cases[] = {
        {"<a>", "Failed to parse string <a>: "},
        {"<other/>", "failed to find root in blend tree"},
        {"<@anim_network/>", "failed to find blend_node in root. Offset: "},
        {network("<@blend_node link='x'/>"), "no type in node. Offset: "},
        {network(node("odd", "")), "failed to find reader for node type odd"},
        {network("<@blend_node type='animation'/>"), "failed to source child in animation node. Offset: "},
        {network(node("animation", "<@source/>")), "failed to name attribute in source node. Offset: "},
        {network(play("fly")), "failed to find animation fly in clipSet"},
        {network("<@blend_node type='Blend2'/>"),
         "Failed to read parameter node with name BlendWeight under parent node. Offset: "},
        {network(node("Blend2", "<@param name='BlendWeight' value='#w'/>")),
         "error in global parameter reference. Offset: "},
        {network("<param name='w' type='string' value=''/>" + node("Blend2", param("BlendWeight", "#w"))),
         "Global parameter w is wrong type. Should be float, but its type is string"},
        {network(node("Blend2", weight + param("BlendMode", "MIX"))),
         "Unrecognized value for BlendMode param"},
        {network(node("Blend2", weight)), "failed to find child node named input1 under parent"},
        {network(node("Blend2", weight + "<input1>" + nested + "</input1><@input2/>")),
         "failed to blend_node child in node. Offset: "},
        {network(node("Blend2", weight + inputs(nested, "<blend_node link='me'/>"), "id='me'")),
         "failed to read root node"},
        {network(node("Blend2MatchEvents", weight)), "Failed to read parameter node with name EventName"},
        {network(node("Blend2MatchEvents",
                      match + inputs(play("walk"), node("Animation", "<source name='run'/>")))),
         "Type mismatch for blend node input2 (should be animation) under parent node"},
        {network("<@blend_node type='Filter'/>"),
         "failed to find filterout/include/exclude child nodes under filter node. Offset: "},
        {network(node("Filter", "<include/>")), "failed to find child blend node under filter node"},
        {network(node("SingleFrame", "")), "Failed to read parameter node with name FrameTime"},
        {network(node("SingleFrame", param("FrameTime", "0") + "<@source name=''/>")),
         "failed to name attribute in source node. Offset: "},
        {network("<@blend_node type='null' id=''/>"), "Unable to find 'id' attribute! Offset: "},
        {network(node("RandomContainer",
                      play("walk", "", "probability='1'") + "<@blend_node type='null' id='n'/>")),
         "Child node (id 'n') has no probability attribute. Offset: "},
        {network(node("RandomContainer", manyChoices + "<@blend_node type='null' id='n' probability='1'/>")),
         "Too many random container entries in node "},
        {network(node("StateMachine", "")), "Failed to read parameter node with name InitState"},
        {network(machine("")), "No state nodes in StateMachine"},
        {network(machine("<@state/>")), "No name or link attributes in state node. Offset: "},
        {network(machine("<@state_group/>")), "No name attribute in state_group node. Offset: "},
        {network(machine("<state_group name='g'><@state name='a'/></state_group><state name='a'/>")),
         ", second occurence: "},
        {network(machine("<state name='a'>" + nested + "</state><state link='b'/>")),
         "State: 'b' appears only as link, no real state node with content found"},
        {network(machine("<state name='a'><@blend_node/></state>")),
         "Failed to read blend_node in state a. Offset: "},
        {network(machine("<state name='a'/><@transition><source name='a'/></transition>")),
         "Transition node is missing its source or target child. Offset: "},
        {network(machine("<state name='a'/><transition><source name='a'/><target name='x'/></transition>")),
         "There is no state or state group named x in this state machine."},
        {network(machine("<state_group name='a'><state name='b'/></state_group>")),
         "Failed to find state named a selected as init in state machine"},
    };
    for (auto [text, message] : cases) {
        // The mark is removed before parsing, and its index is then the offset of the element's
        // name: in "<@anim_network/>" the name starts at 1, so the message must end with 1.
        if (size_t const mark = text.find('@'); mark != string::npos) {
            text.erase(mark, 1);
            message += std::to_string(mark);
        }
        log.clear();
        EXPECT_FALSE(reader.loadFromString(text.c_str(), context));
        EXPECT_TRUE(log.contains(ovs::MSG_ERROR, message)) << message << '\n' << log.text();

        support::LogCapture const silence(ovs::MSG_FATAL);
        // The load is repeated within the balance, and the result is dropped at once. A block that
        // is still alive after it was left behind by the failed load.
        support::PoolBalance const balance;
        reader.loadFromString(text.c_str(), context);
        EXPECT_EQ(balance.liveBlocks(), 0u) << message << '\n' << balance.report();
    }

    // After all the failures the same reader still works. The inner machine is listed before the
    // outer one, and no machine from an earlier load is among them.
    Node& outer = read(nested);
    EXPECT_EQ(loaded->stateMachines.size(), 2u);
    EXPECT_EQ(loaded->stateMachines.last(), &outer);
}

// Each level holds the level below twice, once as content and once as a link. The text grows by
// one element pair per level, but the nodes would double 40 times, to about 10 to the 12th.
TEST_F(Reader, LinksCannotMultiplyADescriptionWithoutEnd) {
    string doubled = node("null", "", "id='0'");
    for (int level = 1; level <= 40; ++level) {
        string const link = "<blend_node link='" + std::to_string(level - 1) + "'/>";
        doubled =
            node("Blend2", param("BlendWeight", "1") + param("BlendMode", "ADD") + inputs(doubled, link),
                 "id='" + std::to_string(level) + "'");
    }
    EXPECT_FALSE(reader.loadFromString(network(doubled).c_str(), context));
    EXPECT_TRUE(log.contains("failed to read root node"));
}

// In the first text, 20 transitions from a group of 1000 states to itself would make 20 million.
// In the second, group i contains the states 0 to i - 1, so the memberships add up to 499,500 from
// 1000 short elements.
TEST_F(Reader, GroupsCannotMultiplyADescriptionWithoutEnd) {
    string content;
    for (int index = 0; index < 1000; ++index) {
        content += "<state name='" + std::to_string(index) + "'/>";
    }
    content = "<state_group name='all'>" + content + "</state_group>";
    for (int count = 0; count < 20; ++count) {
        content += "<transition><source name='all'/><target name='all'/></transition>";
    }
    string nested;
    for (int index = 0; index < 1000; ++index) {
        string const name = "'" + std::to_string(index) + "'";
        nested = "<state name=" + name + "/><state_group name=" + name + ">" + nested + "</state_group>";
    }
    for (string const& text : {content, nested}) {
        log.clear();
        EXPECT_FALSE(reader.loadFromString(network(machine(text, "0")).c_str(), context));
        EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "too many")) << log.text();
    }
}

// The load succeeds and each faulty declaration leaves one message. The offset 15 is the position
// of the name "param", after the 14 characters of the enclosing tag and a "<".
TEST_F(Reader, FaultyDeclarationsAreSkipped) {
    read("<param/> <param name='a' type='int' value=' 010'/> <param name='a'/> <param name='b' type='enum' "
         "value='0x10'/>"
         "<param name='c'/> <param name='d' type='float'/> <param name='e' type='Float' value='1'/>" +
         play("walk"));
    using testing::StartsWith;
    EXPECT_THAT(log.texts(),
                ElementsAre("param tag is missinf name attribute. Offset: 15",
                            "param named a encountered more than once",
                            StartsWith("Global parameter c is missing type attribute. Offset: "),
                            StartsWith("Global parameter d failed to read value. Offset: "),
                            StartsWith("Global parameter e has unsupported type Float. Offset: ")));
    EXPECT_EQ(loaded->parameters->uints.params.size(), 2u);
    // " 010" is read as decimal, past the blank and the leading zero, while "0x10" stops at the x
    // and gives 0. Both int and enum parameters are kept among the uints.
    EXPECT_EQ(loaded->parameters->uints.valueAt(0), 10u);
    EXPECT_EQ(loaded->parameters->uints.valueAt(1), 0u);
}

// A Duration sets the rate that plays the range in that time: 0.5 to 1 in 2 seconds is 0.25. A
// Duration of 0 leaves the rate at 1, and beside a Rate it is reported and ignored. The Playback
// words add up to the flags, backward as 1 and loop as 2. The first unknown word ends the list, so
// "backward" after "sideways" is lost, and a trailing blank counts as an empty word.
TEST_F(Reader, AnimationParametersSetRateAndFlags) {
    struct {
        string content;
        float rate;
        unsigned flags;
        char const* complaint;
    } const cases[] = {
        {param("StartRange", "0.5") + param("Duration", "2"), 0.25f, 0, ""},
        {param("Duration", "0"), 1, 0, ""},
        {param("Rate", "2") + param("Rate", "3") + param("Duration", "4"), 2, 0, "can't be used both"},
        {param("Playback", " loop  backward"), 1, 3, ""},
        {param("Playback", "loop sideways backward"), 1, 2, "unsupported enum value sideways in enum"},
        {param("Playback", "loop "), 1, 2, "unsupported enum value  in enum"},
    };
    for (auto const& [content, rate, flags, complaint] : cases) {
        log.clear();
        auto const& built = read<AnimationNode>(play("walk", content));
        EXPECT_EQ(built.rate.get(), rate) << content;
        EXPECT_EQ(built.flags.get(), flags) << content;
        // A backward node starts at the end of its range, which is the full second of "walk".
        EXPECT_EQ(built.time, built.isBackward() ? 1 : 0);
        EXPECT_EQ(log.count(complaint), *complaint ? 1u : 0u) << log.text();
    }
    // An optional source may name an unknown clip; the node then loads and plays nothing.
    EXPECT_EQ(Player().step(read(node("animation", "<source name='fly' optional='yes'/>")), 1), unset);
}

// An event declared on an outer element is handed down to the states and animations below it, and
// the nodes attribute narrows the kinds it reaches. Relative times are shares of the target's
// range: 0.25 to 0.5 stays so for a state, but becomes 2.5 to 3 for a clip played from 2 to 4. The
// range of a transition's source becomes an event on the clip, here 3 to 4.
TEST_F(Reader, EventsReachTheTargetsBelowTheirElement) {
    auto const& states = read<StateMachineNode>(
        "<param name='t' type='float' value='0.25'/>" +
        machine(
            "<event name='states' type='all' nodes='state,'/> <event name='clips' type='End' "
            "nodes='animation, state'/>"
            "<event type='ALL'/> <event name='x' type='soon'/> <event name='x' start='1'/>"
            "<state name='a'><event name='own' start='#t' end='0.5' relative='1'/>" +
            play("Walk", param("StartRange", "2") + param("EndRange", "4") +
                             "<event name='fixed' start='1' end='1.5'/>") +
            "</state> <state_group name='g'><event name='group' type='START'/><state name='b'/></state_group>"
            "<transition><source name='a' event='walk_auto' range_from='0.5' range_to='1' relative='1'/>"
            "<target name='b'/></transition>"));
    State const& a = *states.findState("a");
    EXPECT_THAT(describeEvents(a), ElementsAre("states 0-1", "own 0.25-0.5"));
    EXPECT_THAT(describeEvents(*states.findState("b")), ElementsAre("states 0-1", "group 0-0"));
    EXPECT_THAT(describeEvents(static_cast<AnimationNode&>(*a.node)),
                ElementsAre("clips 4-4", "own 2.5-3", "walk_auto 3-4", "fixed 1-1.5"));
    // One message each for the event without a name, the one with an unknown type and the one with
    // a start but no end.
    EXPECT_EQ(log.texts().size(), 3u) << log.text();
}

// Both elements named "inner" form one group of b and c, and as "inner" lies within "outer", that
// group stands for a, b and c. The state "outer" shares its name with the group: transitions mean
// the group, while the initial state means the state.
TEST_F(Reader, GroupsStandForAllTheirStates) {
    auto const& states =
        read<StateMachineNode>(machine("<state name='c'/> <state name='Z'/> <state name='outer'/>"
                                       "<state_group name='outer'><state name='a'/><state_group "
                                       "name='inner'><state name='b'/></state_group></state_group>"
                                       "<state_group name='inner'><state link='c'/></state_group>"
                                       "<transition><source name='outer' auto_transition='true'/><target "
                                       "name='Z'/><condition param='p'/></transition>"
                                       "<transition><source name='Z'/><target name='inner'/></transition>",
                                       "outer"));
    // The states come in the byte order of their names, not in that of the text, so the capital Z
    // precedes a.
    EXPECT_THAT(describeTransitions(states), ElementsAre("Z>b", "Z>c", "a>Z", "b>Z", "c>Z"));
    EXPECT_STREQ(states.currentStateName(), "outer");
    EXPECT_STREQ(states.findState("a")->transitions.first()->condition, "p");
    // The word "true" does not switch this on; the descriptions that use it write "1".
    EXPECT_FALSE(states.findState("a")->transitions.first()->autoTransition);
}

// Two bone slots come first, then two extra slots, and -1 marks a slot that maps to nothing. The
// hip sits in bone slot 1 and the red in extra slot 1, which is bit 3 of the mask. Filtering both
// out clears bits 1 and 3. The arm has no slot, hence the message.
TEST_F(Reader, FiltersFollowTheMapping) {
    NodeMapping mapping(2, 2);
    std::ranges::copy(std::array{-1, 0, -1, 0}, mapping.indices);
    ReadContext const mapped{context.clipSet, &mapping, 2, 2};
    string const lists = "<include>arm</include><filterout>hip arm red Hip</filterout>";
    loaded = reader.loadFromString(network(node("Filter", lists + inputs(play("walk"), ""))).c_str(), mapped);
    EXPECT_EQ(*static_cast<FilterNode*>(loaded->root)->filter->mask.bytes(), 0b1111'0101)
        << "the spare bits are set too";
    EXPECT_THAT(log.texts(), ElementsAre("There is no bone named arm in given node mapping"));
}

TEST_F(Reader, BuildsTheOtherKindsOfNode) {
    // The ids made from this differ in their 32nd character alone, and the link ending in "b"
    // still finds the node ending in "a": links are matched by the first 31 characters.
    string const longId(31, 'i');
    string const held = node("singleframe", param("FrameTime", "0.5") + "<source name='run'/>",
                             "id='" + longId + "a' probability='0'");
    auto& random = read<RandomContainerNode>(
        node("RandomContainer", "<blend_node link='" + longId + "b' probability='4'/>" + held));
    // The link keeps its own probability of 4 against 0 for the node it points to, so its share is
    // 4 / 4.
    EXPECT_EQ(random.entries[0].probability, 1);
    // A frame time of 0.5 is the middle of "run", which reaches X = 6. The container gives a value
    // without a call to reset, so the child was drawn during loading.
    EXPECT_NEAR(Player().step(random, 1), 3, 0.01f);

    auto const& matched = read<Blend2MatchEventsNode>(
        node("Blend2MatchEvents", param("BlendWeight", "1") + param("BlendMode", "Add") +
                                      param("EventName", "done") +
                                      inputs("<blend_node link='w'/>", play("wave", "", "id='w'"))));
    EXPECT_EQ(matched.mode, BlendMode::ADD);
    EXPECT_STREQ(matched.animation1.event->name, "done");

    Player player;
    // Unlike in links, an id of 93 characters is kept whole as the name of the event.
    player.step(read(node("null", "", "id='" + longId + longId + longId + "'")), 1);
    EXPECT_THAT(namesOf(player.events), ElementsAre(longId + longId + longId));
    EXPECT_FALSE(reader.addReader(std::make_unique<NullNodeReader>()));
}

// A path is resolved from the folder of the file that contains it, so "../second.xml" in parts
// leads back to the top. The include is replaced by its content, which gives the container two
// children with shares of 1/4 and 3/4.
TEST_F(Reader, IncludesAreRelativeToTheirFile) {
    support::MountedFolder files;
    files.write("main.xml", network(node("RandomContainer", "<?include parts/first.xml?>")));
    files.write("parts/first.xml", play("walk", "", "probability='1'") + "<?include ../second.xml?>");
    files.write("second.xml", play("run", "", "probability='3'"));
    files.write("self.xml", network("<?include ./self.xml?>"));
    files.write("long.xml", network("<?include " + string(300, 'x') + "?>"));
    files.write("broken.xml", "<a>");

    for (char const* const path : {"/main.xml", "main.xml"}) {
        loaded = loadNetwork(path, context.clipSet, nullptr, 2, 1);
        ASSERT_TRUE(loaded) << log.text();
        auto const& entries = static_cast<RandomContainerNode*>(loaded->root)->entries;
        ASSERT_EQ(entries.size(), 2u);
        EXPECT_EQ(entries[1].probability, 0.75f);
    }
    // Text that does not come from a file resolves its includes from the top folder.
    EXPECT_EQ(read<AnimationNode>("<?include second.xml?>").clip, context.clipSet.findClip("run"));

    for (auto const& [path, message] :
         {std::pair("/none.xml", "File not found '/none.xml'"),
          {"/broken.xml", "File parse error '/broken.xml': "},
          {"/self.xml", "Failed to open include file './self.xml' (abspath '/self.xml')"},
          {"/long.xml", "Failed to open include file 'xxx"}}) {
        EXPECT_FALSE(reader.load(path, context));
        EXPECT_TRUE(log.contains(message)) << log.text();
    }
}

// Each file includes the next four times, so the last one would be read 4 to the 15th times, over
// a billion. No file includes itself, so a check for cycles alone would not stop this.
TEST_F(Reader, IncludesCannotMultiplyADescriptionWithoutEnd) {
    support::MountedFolder files;
    for (int index = 0; index < 15; ++index) {
        string const next = "<?include " + std::to_string(index + 1) + ".xml?>";
        files.write(std::to_string(index) + ".xml", "<a/>" + next + next + next + next);
    }
    files.write("15.xml", "<a/>");
    EXPECT_FALSE(reader.load("/0.xml", context));
    EXPECT_TRUE(log.contains("Failed to open include file '15.xml'")) << log.text();
}

// Without a path the network is made from the clip set: an initial state, and one state for each
// clip name with transitions to all of these, itself included. The second "a" and the clip called
// "initialState" add no state of their own.
TEST_F(Reader, TheDefaultNetworkJoinsEveryClipWithEveryOther) {
    Clip* const clip = context.clipSet.findClip("run");
    ClipSet::Entry entries[] = {{"a", clip}, {"initialState", clip}, {"b", clip}, {"a", clip}};
    loaded = loadNetwork("", ClipSet(entries, nullptr, nullptr), nullptr, 2, 1);
    EXPECT_THAT(describeTransitions(*loaded->stateMachines.first()),
                ElementsAre("initialState>a", "initialState>b", "a>a", "a>b", "b>a", "b>b"));
    Player player;
    // The initial state plays no clip and gives 0 after any time, while "b" plays "run" to its end
    // at X = 6 and fires "end".
    EXPECT_EQ(player.step(*loaded, 2), 0);
    EXPECT_TRUE(loaded->tryTransition("b"));
    EXPECT_NEAR(player.step(*loaded, 2), 6, 0.01f);
    EXPECT_THAT(namesOf(player.events), ElementsAre("end"));

    // The entries are counted before equal names are merged: these 513 share the name "a" and are
    // still too many. A set without clips gives no network either.
    std::vector<ClipSet::Entry> const many(513, entries[0]);
    for (std::vector<ClipSet::Entry> unfit : {{}, many}) {
        EXPECT_FALSE(loadNetwork(nullptr, ClipSet(unfit, nullptr, nullptr), nullptr, 0, 0));
    }
}

} // namespace
} // namespace anim::test
