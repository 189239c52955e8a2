#include "game/model/Nodes.h"

#include "ovs/Log.h"

namespace model {
namespace {

using net::rpc::StreamBoth;

void writeVector(StreamBoth& stream, math::Vector3 const& vector) {
    stream.write(vector.x);
    stream.write(vector.y);
    stream.write(vector.z);
}

math::Vector3 readVector(StreamBoth& stream) {
    return {stream.read<float>(), stream.read<float>(), stream.read<float>()};
}

} // namespace

void CharNode::setValue(char const* text) {
    text = text ? text : "";
    if (std::strcmp(text, getValue()) == 0) {
        return;
    }
    if (_assign(text)) {
        _notifyChange();
    }
}

bool CharNode::_assign(char const* text) {
    bool const isAssigned = _value.assign(text);
    if (!isAssigned) {
        OVS_LOG_ERROR("model::NodeImp") << "failed to set value for CharNode: value: " << text;
    }
    return isAssigned;
}

bool CharNode::writeValue(StreamBoth& stream) const {
    stream.writeString(getValue());
    return true;
}

void CharNode::readValue(StreamBoth& stream) {
    char const* text = nullptr;
    stream.readString(text);
    if (stream.ok()) {
        setValue(text);
    }
}

bool ColorNode::writeValue(StreamBoth& stream) const {
    writeVector(stream, xyz(_value));
    stream.write(_value.w);
    return true;
}

void ColorNode::readValue(StreamBoth& stream) {
    math::Vector3 const firstThree = readVector(stream);
    math::Vector4 const value = withW(firstThree, stream.read<float>());
    if (stream.ok() && value != _value) {
        _value = value;
        _notifyChange();
    }
}

void MatrixNode::setValue(math::Matrix43 const& value) {
    if (value != _value) {
        _value = value;
        _notifyChange();
    }
}

bool MatrixNode::writeValue(StreamBoth& stream) const {
    for (math::Vector3 const& row : _value.rows) {
        writeVector(stream, row);
    }
    return true;
}

void MatrixNode::readValue(StreamBoth& stream) {
    math::Matrix43 value;
    for (math::Vector3& row : value.rows) {
        row = readVector(stream);
    }
    if (stream.ok()) {
        setValue(value);
    }
}

} // namespace model
