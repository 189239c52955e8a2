#pragma once

#include "cstl/WeakHandle.h"
#include "math/Vector.h"

#include <vector>

namespace asset {
class AssetRef;
}

namespace gfx {
class Material;
}

namespace mesh {
struct SubMesh;
}

namespace vfx {

/// One shader parameter of some materials of an asset. It doesn't keep the asset loaded, and leaves out the
/// materials that have gone.
class MaterialList {
public:
    /// Adds those of the submesh's materials that have the parameter.
    void add(mesh::SubMesh const& subMesh, char const* parameterName);

    /// Also true once the asset has been freed.
    bool empty() const;

    void set(float value) const;
    void set(math::Vector4 const& value) const;

private:
    struct Target {
        cstl::WeakPtr<gfx::Material> material;
        int parameterIndex;
    };

    std::vector<Target> _targets;
};

/// Both are empty for an asset that isn't loaded; the second also when there is no such submesh.
MaterialList collectMaterials(asset::AssetRef const& target, char const* parameterName);
MaterialList collectSubMeshMaterials(asset::AssetRef const& target, char const* subMeshName,
                                     char const* parameterName);

/// The parameter whose alpha says how much of a surface's colour its red, green and blue replace.
inline constexpr char const* animColorParameter = "animColor";

} // namespace vfx
