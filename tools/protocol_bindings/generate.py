#!/usr/bin/env python3
"""Writes the tables from which the protocol's Lua classes are built.

    generate.py DESCRIPTOR_SET OUTPUT.cpp

The descriptor set comes from `protoc --descriptor_set_out`. Prog/game/luabind/protocol/Schema.h describes the tables.
A schema construct that the Lua API has no rule for stops the build.
"""

import sys
from pathlib import Path

from google.protobuf.descriptor_pb2 import FieldDescriptorProto as Field
from google.protobuf.descriptor_pb2 import FileDescriptorSet

VALUE_KINDS = {
    Field.TYPE_INT32: ("Int32", "int32_t"),
    Field.TYPE_INT64: ("Int64", "int64_t"),
    Field.TYPE_FLOAT: ("Float", "float"),
    Field.TYPE_BOOL: ("Bool", "bool"),
}
TEXT_KINDS = {Field.TYPE_STRING: "String", Field.TYPE_BYTES: "Bytes"}


def table_name(full_name):
    """The generated table of the message or enum ".package.Outer.Inner"."""
    return "table" + full_name.replace(".", "_")


def cpp_type(full_name):
    return full_name.replace(".", "::")


class FieldWriter:
    """The table of one field."""

    def __init__(self, message_name, field):
        self.message_name = message_name
        self.field = field
        self.name = field.name.lower()
        self.table = f"{table_name(message_name)}_field{field.number}"

    def reader(self, call, result="auto"):
        message = f"static_cast<{cpp_type(self.message_name)} const*>(m)"
        return f"[](void const* m) -> {result} {{ return {message}->{call}; }}"

    def writer(self, call, result="auto", parameter=""):
        message = f"static_cast<{cpp_type(self.message_name)}*>(m)"
        return f"[](void* m{parameter}) -> {result} {{ return {message}->{call}; }}"

    def common(self, kind):
        has = "nullptr" if kind == "RepeatedMessage" else self.reader(f"has_{self.name}()")
        clear = self.writer(f"clear_{self.name}()")
        return f'{{&{table_name(self.message_name)}, "{self.name}", FieldKind::{kind},\n     {has},\n     {clear}}}'

    def value_members(self, kind, value_type, stored="value"):
        return [self.common(kind),
                self.reader(f"{self.name}()", value_type),
                self.writer(f"set_{self.name}({stored})", parameter=f", {value_type} value")]

    def type_and_members(self):
        field, name = self.field, self.name
        is_repeated = field.label == Field.LABEL_REPEATED
        if field.type == Field.TYPE_MESSAGE and is_repeated:
            return "RepeatedField", [
                self.common("RepeatedMessage"),
                "&" + table_name(field.type_name),
                self.reader(f"{name}_size()"),
                self.writer(f"mutable_{name}(index)", "void*", ", int index"),
                self.writer(f"add_{name}()", "void*"),
                self.writer(f"mutable_{name}()->ClearedCount()")]
        if is_repeated:
            sys.exit(f"{self.message_name}.{field.name}: Lua has no accessors for repeated values")
        if field.type == Field.TYPE_MESSAGE:
            return "MessageField", [
                self.common("Message"),
                "&" + table_name(field.type_name),
                f"[](void const* m) -> void const* {{ return &static_cast<{cpp_type(self.message_name)} const*>(m)"
                f"->{name}(); }}",
                self.writer(f"mutable_{name}()", "void*"),
                self.writer(f"release_{name}()", "void*")]
        if field.type == Field.TYPE_ENUM:
            members = self.value_members("Enum", "int32_t", f"static_cast<{cpp_type(field.type_name)}>(value)")
            return "EnumField", ["{" + ",\n    ".join(members) + "}", table_name(field.type_name)]
        if field.type in TEXT_KINDS:
            return "TextField", [
                self.common(TEXT_KINDS[field.type]),
                self.reader(f"{name}()", "std::string const&"),
                self.writer(f"mutable_{name}()")]
        if field.type in VALUE_KINDS:
            kind, value_type = VALUE_KINDS[field.type]
            return f"ValueField<{value_type}>", self.value_members(kind, value_type)
        sys.exit(f"{self.message_name}.{field.name}: Lua has no accessors for this type")


class Output:
    """Collects the definitions, each before its first use."""

    def __init__(self):
        self.lines = []

    def struct(self, declaration, members):
        self.lines.append(f"{declaration} = {{\n    " + ",\n    ".join(members) + "};\n")

    def array(self, element_type, name, elements):
        """Returns what initialises a span over the array; C++ has no empty arrays."""
        if not elements:
            return "{}"
        self.struct(f"{element_type} const {name}[]", elements)
        return name

    def constants(self, name, values):
        return self.array("constexpr EnumValue", name, [f'{{"{key}", {number}}}' for key, number in values])


def values_of(enum, prefix=""):
    return [(prefix + value.name, value.number) for value in enum.value]


def write_declarations(out, file):
    """What the fields of any package may refer to."""
    for enum in file.enum_type:
        out.constants(table_name(f".{file.package}.{enum.name}"), values_of(enum))
    for message in file.message_type:
        full_name = f".{file.package}.{message.name}"
        if message.nested_type:
            sys.exit(f"{full_name}: Lua has no names for nested messages")
        out.lines.append(f"extern MessageClass const {table_name(full_name)};")
        for enum in message.enum_type:
            out.constants(table_name(f"{full_name}.{enum.name}"), values_of(enum))


def write_message(out, package, message):
    full_name = f".{package}.{message.name}"
    table, native = table_name(full_name), cpp_type(full_name)
    writers = [FieldWriter(full_name, field) for field in message.field]
    for writer in writers:
        field_type, members = writer.type_and_members()
        out.struct(f"constexpr {field_type} {writer.table}", members)
    fields = out.array("constexpr Field const*", f"{table}_fields", ["&" + writer.table for writer in writers])
    constants = out.constants(f"{table}_constants", [v for enum in message.enum_type for v in values_of(enum)])
    out.struct(f"constinit MessageClass const {table}", [
        f'"{message.name}"',
        f"&lua::bind::classOf<{native}>()",
        f"sizeof({native})",
        f"[](mem::PoolPtr const& pool) -> void* {{ return mem::create<{native}>(pool); }}",
        f"[]() -> void const* {{ return &{native}::default_instance(); }}",
        f"[](void* m) -> void* {{ return static_cast<google::protobuf::Message*>(static_cast<{native}*>(m)); }}",
        f"[](void* m) {{ destroyMessage({table}, m, lua::system::getAllocatorPool()); }}",
        f"[](void* m) {{ destroyMessage({table}, m, mem::defaultPool()); }}",
        fields,
        constants])
    return "&" + table


def write_package(out, file):
    """Returns the initialiser of its `Package`."""
    table = table_name("." + file.package)
    classes = [write_message(out, file.package, message) for message in file.message_type]
    values = [value for enum in file.enum_type for value in values_of(enum)]
    for message in file.message_type:
        for enum in message.enum_type:
            values += values_of(enum, f"{message.name}_{enum.name}_")
    classes = out.array("constexpr MessageClass const*", f"{table}_classes", classes)
    return f'{{"{file.package}", {classes}, {out.constants(f"{table}_constants", values)}}}'


def main(descriptor_path, output_path):
    files = sorted(FileDescriptorSet.FromString(Path(descriptor_path).read_bytes()).file, key=lambda f: f.package)
    out = Output()
    out.lines.append("// Generated by tools/protocol_bindings/generate.py. Do not edit.\n")
    headers = ["game/luabind/protocol/Schema.h", "lua/system/System.h", "mem/New.h"]
    headers += [f"protocol/{Path(file.name).stem}.pb.h" for file in files]
    out.lines += [f'#include "{header}"' for header in headers]
    out.lines.append("\nnamespace luabind::protocol {\nnamespace {\n")
    for file in files:
        write_declarations(out, file)
    out.array("constexpr Package", "allPackages", [write_package(out, file) for file in files])
    out.lines.append("} // namespace\n")
    out.lines.append("constinit std::span<Package const> const packages = allPackages;\n")
    out.lines.append("} // namespace luabind::protocol\n")
    Path(output_path).write_text("\n".join(out.lines))


if __name__ == "__main__":
    if len(sys.argv) != 3:
        sys.exit(__doc__)
    main(*sys.argv[1:])
