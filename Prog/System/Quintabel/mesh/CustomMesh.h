#pragma once

#include "mesh/Mesh.h"

namespace mesh {

/// The root of a file that holds a mesh together with what its user adds to it.
///
/// `Data::onRelease(CustomMesh const&)` is called before either is destroyed. It may only compare the
/// address, unless it knows the record, because that may belong to an image that was refused.
template <class Data>
struct CustomMesh {
    DECLARE_TYPE_ID(CustomMesh, rtti::templateId("mesh::CustomMesh", rtti::typeId<Data>));

    explicit CustomMesh(datacompile::Input& in) {
        in.relocate(mesh);
        in.relocate(data);
        for (void*& pointer : reserved) {
            in.relocate(pointer);
        }
        in.record(this);
    }

    /// The mesh comes first, so that the data finds the copies of its nodes.
    CustomMesh(CustomMesh const& source, datainstance::PointerTranslator& translator)
        : mesh(datainstance::cloneRef(source.mesh, translator)),
          data(datainstance::cloneRef(source.data, translator)),
          reserved{} {}

    void destroyMembers(datainstance::PointerTranslator& translator) {
        Data::onRelease(*this);
        datainstance::destroyRef(data, translator);
        datainstance::destroyRef(mesh, translator);
    }

    /// Image hooks.
    bool _Validator() const { return mesh && data; }
    void _Destructor() { Data::onRelease(*this); }

    Mesh* mesh;
    Data* data;
    void* reserved[2];
};

} // namespace mesh
