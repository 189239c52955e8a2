/*
 * Fixes the conventions of the matrix code: vectors are rows multiplied from the left, translation
 * sits in the fourth row, the view looks along -Z and depth runs from 0 to 1. It covers both the
 * matrix classes and the r2d and r3d matrices, including input without a usable direction or
 * inverse.
 */
#include "math/Matrix.h"
#include "math/R3d.h"
#include "math/RandGen.h"
#include "tests/support/vectors/VectorMatchers.h"

namespace math {
namespace {

using support::IsNear;
using testing::FloatNear;
using testing::Pointwise;

using Elements = std::array<float, 16>;

TEST(Matrix, AffineMatricesStoreZeroInTheLastElement) {
    Matrix43 view;
    lookAt(view, {0, 0, 5}, vZero, vUnitY);
    // The bit cast compares the stored floats directly. The sixteenth is 0 here, where a full 4x4
    // identity has 1.
    EXPECT_EQ(std::bit_cast<Elements>(mIdentity), (Elements{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0}));
    EXPECT_EQ(std::bit_cast<Elements>(view), (Elements{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, -5, 0}));
}

TEST(Matrix, LookAtPutsTheTargetOnTheNegativeZAxis) {
    Matrix43 view;
    lookAt(view, {4, 1, 2}, {1, 1, 2}, {0, 3, 0});
    // The target is 3 units from the eye, so it lands at z = -3. The up vector has length 3, which
    // must not scale the result.
    EXPECT_THAT(transformPoint({1, 1, 2}, view), IsNear(Vector3{0, 0, -3}));
    EXPECT_THAT(transformPoint({4, 2, 1}, view), IsNear(Vector3{1, 1, 0}));

    // With eye and target in one place there is no direction to look in, and the result is the
    // zero matrix.
    lookAt(view, vUnitX, vUnitX, vUnitY);
    EXPECT_EQ(view, mZero);
}

TEST(Matrix, PerspectiveMapsTheViewVolumeToDepthsZeroToOne) {
    Matrix44 projection;
    perspectiveFov(projection, pi / 2, 2, 1, 10);
    auto const project = [&](Vector3 const& point) {
        Vector4 const clip = withW(point, 1) * projection;
        return xyz(clip) / clip.w;
    };
    // At depth 1 the view is 1 high and, with aspect 2, 2 wide to each side, so this is a corner
    // of the near plane. At depth 10, x = -20 is the left edge and y = 5 is halfway up.
    EXPECT_THAT(project({2, 1, -1}), IsNear(Vector3{1, 1, 0}));
    EXPECT_THAT(project({-20, 5, -10}), IsNear(Vector3{-1, 0.5f, 1}));
}

TEST(Matrix, ProductsApplyTheLeftFactorFirst) {
    Matrix43 const turn = rotationFromTo(vUnitX, vUnitY);
    Matrix43 const move = translationMatrix({1, 0, 0});
    // Moving first gives (2, 0, 0), which the turn takes to (0, 2, 0). The next line turns first
    // and ends at (1, 1, 0).
    EXPECT_THAT(transformPoint(vUnitX, move * turn), IsNear(Vector3{0, 2, 0}));
    EXPECT_THAT(withW(vUnitX, 1) * mulAffine(turn, toMatrix44(move)), IsNear(Vector4{1, 1, 0, 1}));
    EXPECT_THAT(transformPoint({0, 2, 0}, inverse(move * turn)), IsNear(vUnitX));
}

TEST(Matrix, InverseUndoesRandomMatrices) {
    RandGen random;
    for (int round = 0; round < 50; ++round) {
        Matrix44 m = m44Identity;
        for (Vector4& row : m.rows) {
            // Four times the identity gives the random matrix a strong diagonal, which keeps it
            // well away from having no inverse.
            row = row * 4 +
                  Vector4{random.getFloat(), random.getFloat(), -random.getFloat(), random.getFloat()};
        }
        EXPECT_THAT(std::bit_cast<Elements>(m * inverse(m)), Pointwise(FloatNear(1e-5f), r3dMIdentity));
    }
    // A matrix that cannot be inverted gives the identity.
    EXPECT_EQ(inverse(Matrix44{}), m44Identity);
}

TEST(R3d, PlaneRotationsTurnXTowardNegativeYAndAddUp) {
    r2dMATRIX thirty, sixty, product;
    r2dMRotation(thirty, 30);
    r2dMRotation(sixty, 60);
    r2dMMultiply(thirty, sixty, product);
    // 30 and 60 degrees add up to 90, and the first row shows X turned to -Y.
    EXPECT_THAT(product, Pointwise(FloatNear(1e-6f), r2dMATRIX{0, -1, 0, 1, 0, 0, 0, 0, 1}));

    r2dMMultiply({1, 2, 3, 4, 5, 6, 7, 8, 9}, {0, 1, 0, 0, 0, 1, 2, 0, 0}, product);
    // First row: 1 * (0, 1, 0) + 2 * (0, 0, 1) + 3 * (2, 0, 0) = (6, 1, 2). Swapped factors would
    // give something else.
    EXPECT_EQ(product, (r2dMATRIX{6, 1, 2, 12, 4, 5, 18, 7, 8}));
}

TEST(R3d, AnglesAndArcsCopeWithDegenerateDirections) {
    EXPECT_NEAR(r3dVAngle({2, 0, 0}, {3, 3, 0}), 45, 1e-3);
    // A zero vector has no direction; its angle counts as 90 degrees.
    EXPECT_NEAR(r3dVAngle(r3dVZero, r3dVUnitX), 90, 1e-3);
    // Near 180 degrees a tiny rounding error in the cosine becomes a much larger one in the angle,
    // hence the wider tolerance.
    EXPECT_NEAR(r3dVAngle(r3dVOneXYZ, {-3, -3, -3}), 180, 0.05);

    r3dMATRIX m;
    EXPECT_TRUE(r3dMRotationArc(r3dVUnitY, {0, 7, 0}, m));
    EXPECT_EQ(m, r3dMIdentity);
    // Opposite directions leave the axis open. The function returns false but still fills in a
    // usable half turn, here about X.
    EXPECT_FALSE(r3dMRotationArc(r3dVUnitY, {0, -1, 0}, m));
    EXPECT_THAT(m, Pointwise(FloatNear(1e-6f), r3dMATRIX{1, 0, 0, 0, 0, -1, 0, 0, 0, 0, -1, 0, 0, 0, 0, 1}));

    // Both vectors have squared length 14, so a pure rotation can carry one exactly onto the
    // other.
    Vector3 const from{1, 2, 3}, to{-3, 1, 2};
    EXPECT_THAT(transformDirection(from, rotationFromTo(from, to)), IsNear(to));
}

TEST(R3d, QuaternionsAreNormalisedImplicitly) {
    r3dMATRIX actual, expected;
    // Scaled to unit length, equal x and w parts mean a turn of 90 degrees about X.
    r3dMFromQuaternion({3, 0, 0, 3}, actual);
    r3dMRotationX(expected, 90);
    EXPECT_THAT(actual, Pointwise(FloatNear(1e-6f), expected));

    r3dMFromQuaternion({0, 0, 0, 0}, actual);
    EXPECT_EQ(actual, r3dMIdentity);
}

} // namespace
} // namespace math
