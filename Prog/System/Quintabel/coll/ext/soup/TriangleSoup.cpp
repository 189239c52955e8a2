/*
 * Fixes up the pointers of a soup and its faces when they are loaded in place.
 */
#include "coll/ext/soup/TriangleSoup.h"

#include "datacompile/AutoRegister.h"

DATACOMPILE_REGISTER(coll::ext::soup::Face);
DATACOMPILE_REGISTER(coll::ext::soup::TriangleSoup);

namespace coll::ext::soup {

Face::Face(datacompile::Input& in) {
    for (math::Vector3 const*& vertex : vertices) {
        in.relocate(vertex);
    }
    in.record(this);
}

TriangleSoup::TriangleSoup(datacompile::Input& in) {
    // The counts are used without being set here, so the image's bytes must already lie in this
    // object.
    in.relocateArray(vertices, vertexCount);
    in.relocateArray(faces, faceCount);
    in.record(this);
}

} // namespace coll::ext::soup
