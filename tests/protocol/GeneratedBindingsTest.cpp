/*
 * Checks the Lua classes bound to the protobuf messages against protobuf's own descriptors and the
 * protoc program. A sample derived from the descriptors gives two Lua scripts, a text and a
 * schema; one test lets Lua encode and protoc decode, another goes the opposite way. The rest run
 * scripts on a host of their own, to count classes, methods and constants before and after a
 * restart and to look for allocations and lost messages.
 */
#include "game/luabind/LuaBindings.h"
#include "lua/bind/Namespace.h"
#include "tests/support/BuildPaths.h"
#include "tests/support/lua_host/LuaHost.h"
#include "tests/support/memory/PoolBalance.h"
#include "tests/support/temp_folder/TempFolder.h"

#include <google/protobuf/descriptor.h>

#include <iterator>
#include <sstream>

namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using std::string;
using std::to_string;

// A name serves as the proto file's name, as its package and as the Lua global that holds its
// classes, so the spelling has to fit all three. The order also sets the message numbers in `All`.
constexpr char const* packages[] = {
    "app_version",     "balance_log",   "billing",     "bug_report",    "championship", "chat",  "cheat",
    "dailybonus",      "mana",          "matchmaking", "playerstorage", "rpc",          "score", "shop",
    "tournamentProto", "traffic_proxy", "wrapper"};

// This is 1099511627777. Its low 32 bits are just 1, so a value cut to 32 bits anywhere on the way
// shows, while a double still holds it exactly.
constexpr long long bigNumber = (1LL << 40) + 1;

/// One value for every field of every message, written three ways from protobuf's own descriptors: as the Lua
/// that sets it, as the Lua that checks it, and in protoc's text format. `All` is a schema with one field for
/// each message.
class Sample {
public:
    Sample() {
        string imports, fields;
        for (string const package : packages) {
            imports += "import \"" + package + ".proto\";\n";
            auto const* file =
                google::protobuf::DescriptorPool::generated_pool()->FindFileByName(package + ".proto");
            for (int index = 0; index < file->message_type_count(); ++index) {
                fields += _addTopLevel(*file->message_type(index));
            }
        }
        schema = "syntax = \"proto2\";\n" + imports + "message All {\n" + fields + "}\n";
    }

    string fill, check, text, schema;

private:
    string _addTopLevel(Descriptor const& type) {
        string const number = to_string(++_messageCount);
        fill += "do local m = " + type.full_name() + ":new_local()\n";
        // nextMessage() skips the key without looking at it, so the blocks of `check` have to come
        // in the order of the numbers, which is the order protoc writes.
        check += "do local m = nextMessage(" + type.full_name() + ")\n";
        _addMessage(type, "m" + number);
        // append() writes the number as a protobuf key of wire type 2: message 20 gives 20 * 8 + 2
        // = 162, which as a varint is the two bytes 162 and 1.
        fill += "append(" + number + ", m) end\n";
        check += "end\n";
        return "optional " + type.full_name() + " m" + number + " = " + number + ";\n";
    }

    void _addMessage(Descriptor const& type, string const& label) {
        text += label + " {\n";
        // Descriptors list fields as declared, but protoc prints them by number. The map sorts
        // them so that `text` can be compared word by word.
        std::map<int, FieldDescriptor const*> fields;
        for (int index = 0; index < type.field_count(); ++index) {
            fields[type.field(index)->number()] = type.field(index);
        }
        for (auto const& [number, field] : fields) {
            _addField(*field, field->lowercase_name());
        }
        text += "}\n";
    }

    // Goes down into a submessage. In the Lua line the `m` on the right is still the outer
    // message, as a local's scope starts after its own declaration. The recursion through
    // _addMessage() ends only if no message type contains itself.
    void _addPart(FieldDescriptor const& field, string const& change, string const& read) {
        fill += "do local m = m:" + change + "\n";
        check += "do local m = m:" + read + "\n";
        _addMessage(*field.message_type(), field.name());
        fill += "end\n";
        check += "end\n";
    }

    // `set` and `holds` are Lua, `value` is text format. The assertion asks for has_ as well, so a
    // getter that merely returns a fitting default does not pass.
    void _addValue(FieldDescriptor const& field, string const& set, string const& holds,
                   string const& value) {
        fill += "m:" + set + "\n";
        check +=
            "assert(m:has_" + field.lowercase_name() + "() and " + holds + ", '" + field.full_name() + "')\n";
        text += field.name() + ": " + value + "\n";
    }

    void _addField(FieldDescriptor const& field, string const& name) {
        string const unique = to_string(++_valueCount);
        // For a value that reads the same in Lua and in the text format. Enums differ: Lua needs
        // quotes around the name, and the text must not have them, so with a setter suffix 'Gold'
        // is cut to Gold.
        auto const addPlain = [&](string const& value, string const& getterSuffix = "",
                                  string const& setterSuffix = "") {
            _addValue(field, "set_" + name + setterSuffix + "(" + value + ")",
                      "m:" + name + getterSuffix + "() == " + value,
                      setterSuffix.empty() ? value : value.substr(1, value.size() - 2));
        };
        // Repeated fields are taken to be of message type. Of the two elements, the second is read
        // through the mutable getter, so both ways to reach an element are used.
        if (field.is_repeated()) {
            check += "assert(m:" + name + "_size() == 2)\n";
            _addPart(field, "add_" + name + "()", name + "(0)");
            return _addPart(field, "add_" + name + "()", "mutable_" + name + "(1)");
        }
        switch (field.type()) {
        case FieldDescriptor::TYPE_MESSAGE:
            return _addPart(field, "mutable_" + name + "()", name + "()");
        case FieldDescriptor::TYPE_ENUM:
            return addPlain("'" + _lastValueName(*field.enum_type()) + "'", "_cstr", "_cstr");
        case FieldDescriptor::TYPE_INT64:
            return _addValue(field, "set_" + name + "(big)", "isBig(m:" + name + "())", to_string(bigNumber));
        case FieldDescriptor::TYPE_BYTES: {
            // As the seventh value this is \0007 in quotes, a zero byte and then the digit 7: Lua
            // reads three decimal digits after the backslash, the text format three octal ones.
            // The leading zero shows whether the length is passed on.
            string const bytes = "\"\\000" + unique + "\"";
            return _addValue(
                field, "set_" + name + "_void(addressOf(" + bytes + "))",
                "asLengthString(m:get_" + name + "_void(), m:get_" + name + "_length()) == " + bytes, bytes);
        }
        case FieldDescriptor::TYPE_STRING:
            return addPlain("\"text" + unique + "\"", "_cstr");
        case FieldDescriptor::TYPE_BOOL:
            return addPlain("true");
        case FieldDescriptor::TYPE_FLOAT:
            return addPlain(unique + ".5");
        default:
            return addPlain("-" + unique);
        }
    }

    static string _lastValueName(google::protobuf::EnumDescriptor const& type) {
        // Looking the number up again matters for enums with aliases: where two names share a
        // number, this gives the one declared first, which is also the one protoc prints.
        return type.FindValueByNumber(type.value(type.value_count() - 1)->number())->name();
    }

    int _messageCount = 0;
    int _valueCount = 0;
};

/// Frames messages as the fields of `All`, in the global `wire`.
constexpr char const* framing = R"(
    local Input, Output = net.proto.BufferInputZeroStream, net.proto.BufferOutputZeroStream
    local position = 1

    function addressOf(bytes)
        buffer = StringBuffer:new_local(#bytes)
        buffer:initStr(bytes)
        return buffer.data, #bytes
    end

    local function varint(n)
        return n < 128 and string.char(n) or string.char(n % 128 + 128) .. varint(math.floor(n / 128))
    end

    local function readVarint()
        local byte = wire:byte(position)
        position = position + 1
        return byte < 128 and byte or byte - 128 + 128 * readVarint()
    end

    function append(number, message)
        local stream = Output.NewBuffer(message)
        wire = (wire or '') .. varint(number * 8 + 2) .. varint(stream:curSize())
            .. asLengthString(stream:getBufferVoid(), stream:curSize())
        Output.deleteFromLua(stream)
    end

    function nextMessage(class)
        local _, length = readVarint(), readVarint()
        local message, stream = class:new_local(), Input.NewBuffer(addressOf(wire:sub(position, position + length - 1)))
        position = position + length
        assert(message:ParseFromZeroCopyStream(stream))
        Input.deleteFromLua(stream)
        return message
    end
)";

// Splits at white space, because protoc indents nested messages and `text` does not.
std::vector<string> wordsOf(string const& text) {
    std::istringstream stream(text);
    return {std::istream_iterator<string>(stream), std::istream_iterator<string>()};
}

class EveryField : public testing::Test {
protected:
    void SetUp() override {
        using namespace lua::bind;
        Namespace(lua.state()).function("isBig", [](HandleOf<long long> box) { return *box == bigNumber; });
        lua.setGlobal("big", toCollector(new long long(bigNumber)));
        // The sample scripts call the globals that this defines. Its `position` starts at 1 with
        // each new state, and a failure here keeps the test body from running.
        ASSERT_TRUE(lua.run(framing));
    }

    string runProtoc(string const& option, std::string_view input) {
        string const command = "protoc -I'" + string(support::sourceDir) + "/Prog/protocol' -I'" +
                               folder.path() + "' " + option + " '" +
                               folder.write("all.proto", sample.schema) + "' <'" + folder.write("in", input) +
                               "' >'" + folder.path("out") + "'";
        EXPECT_EQ(std::system(command.c_str()), 0) << command;
        return folder.read("out");
    }

    support::LuaHost lua{registerLuaBindings};
    support::TempFolder folder;
    Sample sample;
};

TEST_F(EveryField, ThatAScriptSetsIsDecodedByProtoc) {
    ASSERT_TRUE(lua.run(sample.fill));
    luax::StackGuard const guard;
    lua_getglobal(lua.state(), "wire");
    std::string_view const wire(lua_tostring(lua.state(), -1), lua_objlen(lua.state(), -1));
    EXPECT_EQ(wordsOf(runProtoc("--decode=All", wire)), wordsOf(sample.text));
}

TEST_F(EveryField, ThatProtocEncodesIsReadByAScript) {
    lua.setGlobal("wire", runProtoc("--encode=All", sample.text));
    EXPECT_TRUE(lua.run(sample.check));
}

TEST(ProtocolClasses, AreAllThereBeforeAndAfterARestart) {
    string script = "local classes, methods, constants = 0, 0, 0 for _, package in ipairs{";
    for (string const package : packages) {
        // ipairs stops at the first nil, so a package missing in Lua cuts the walk short and the
        // totals no longer fit.
        script += package + ",";
    }
    script += R"(} do
        for _, class in pairs(package) do
            classes = classes + 1
            local handle = class:new_local()
            for name, method in pairs(class) do
                methods = methods + (handle[name] == method and 1 or 0)
            end
        end
    end
    assert(classes == 120 and methods == 1971, classes .. ' ' .. methods)
    )";
    int constantCount = 0;
    auto const expectConstants = [&](string const& prefix, google::protobuf::EnumDescriptor const& type) {
        for (int index = 0; index < type.value_count(); ++index, ++constantCount) {
            auto const& value = *type.value(index);
            script += "assert(" + prefix + value.name() + " == " + to_string(value.number()) + ")\n";
        }
    };
    for (string const package : packages) {
        auto const* file =
            google::protobuf::DescriptorPool::generated_pool()->FindFileByName(package + ".proto");
        for (int index = 0; index < file->enum_type_count(); ++index) {
            expectConstants(package + ".", *file->enum_type(index));
        }
        for (int index = 0; index < file->message_type_count(); ++index) {
            Descriptor const& message = *file->message_type(index);
            for (int inner = 0; inner < message.enum_type_count(); ++inner) {
                auto const& type = *message.enum_type(inner);
                // A nested enum's values are expected twice, as in generated C++: in the package
                // with the message and enum in front, and in the class by their bare names.
                expectConstants(message.full_name() + "_" + type.name() + "_", type);
                expectConstants(message.full_name() + ".", type);
            }
        }
    }
    // The 67 nested values count twice, which leaves 70 - 67 = 3 values of enums at file level.
    EXPECT_EQ(constantCount, 70 + 67) << "those of the namespaces, and those of the classes";

    support::LuaHost lua(registerLuaBindings);
    EXPECT_TRUE(lua.run(script));
    lua.restart();
    EXPECT_TRUE(lua.run(script));
}

// With the collector stopped the count can only grow, so equality after 1000 rounds means that no
// round allocated from Lua.
TEST(ProtocolClasses, ReadAndWriteNumbersWithoutAllocating) {
    support::LuaHost lua(registerLuaBindings);
    EXPECT_TRUE(lua.run(R"(
        local m = playerstorage.PlayerDescr:new_local()
        collectgarbage('stop')
        local before = collectgarbage('count')
        for _ = 1, 1000 do m:set_bonustimes(m:bonustimes() + 1) end
        assert(collectgarbage('count') == before and m:bonustimes() == 1000)
    )"));
}

// Each round deletes by hand what new(), New() and release_gems() return, and leaves to the
// collector what new_local() makes or makeLocalPtr() takes over.
TEST(ProtocolClasses, ReturnEachMessageToThePoolThatMadeIt) {
    support::LuaHost lua(registerLuaBindings);
    support::PoolBalance defaultPool(mem::defaultPool());
    support::PoolBalance luaHeap(lua::system::getAllocatorPool());
    EXPECT_TRUE(lua.run(R"(
        local function fill(m) m:mutable_id():set_id(('x'):rep(50)) m:mutable_gems():add_gems():mutable_params() return m end
        for round = 1, 500 do
            local manual = fill(shop.BuyManyGems:new())
            local copy, released = fill(manual:New()), manual:release_gems()
            fill(shop.BuyManyGems:new_local()):gems():clear_gems()
            makeLocalPtr(fill(manual:New()))
            bug_report.crashReport:new_local():timestamp()
            manual:delete() copy:delete() released:delete()
        end
    )"));
    // The first collection runs the finalizers of userdata, but their memory is freed by a later
    // one, so a single pass would leave blocks behind.
    EXPECT_TRUE(lua.run("collectgarbage() collectgarbage()"));
    EXPECT_EQ(defaultPool.liveBlocks(), 0u) << defaultPool.report();
    // A few of the interpreter's own pages stay; a lost message would leave a block for each round.
    EXPECT_LT(luaHeap.liveBlocks(), 100u) << luaHeap.report();
}

} // namespace
