/*
 * Plays whole meshes from loaded images and compares the world matrices and material values that
 * result. playFrame is the common path: it advances the network, applies the pose to the nodes and
 * then updates the world matrices, which expectArmAt reads. Other tests count allocations, destroy
 * the mesh from within a listener and play damaged images. The last two work on single nodes,
 * without the puppet.
 */
#include "anim/GlobalParameterHolder.h"
#include "anim/ext/PoseApplication.h"
#include "cstl/Unaligned.h"
#include "tests/anim/Puppet.h"
#include "tests/support/damage/Damage.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tests/support/memory/PoolBalance.h"

namespace anim::test {
namespace {

bool playFrame(mesh::Mesh& mesh, float dt) {
    // Static, so that frames after the first need no new list.
    static FiredEvents events(8);
    mesh.network->advance(dt);
    // False is also the answer when a listener has destroyed the mesh, so nothing of it may be
    // touched after that.
    if (!mesh.updatePose(events, scratchMemory())) {
        return false;
    }
    mesh.root->updateWorldMatrix();
    return true;
}

/// The arm's world matrix, from plain trigonometry. The tolerance is that of the quantised keys.
void expectArmAt(mesh::Mesh const& mesh, float hipX, float hipScale, float degrees) {
    float const c = std::cos(degrees * math::radiansPerDegree) * hipScale;
    float const s = std::sin(degrees * math::radiansPerDegree) * hipScale;
    // The rows are the turned and scaled axes, then the position. At 90 degrees and scale 1 the
    // first is (0, 1, 0). The arm sits one unit above the hip, so its height equals the hip's
    // scale.
    math::Vector3 const expected[] = {{c, s, 0}, {-s, c, 0}, {0, 0, hipScale}, {hipX, hipScale, 0}};
    for (int row = 0; row < 4; ++row) {
        EXPECT_THAT(mesh.findNode("arm")->getWorldMatrix().rows[row], support::IsWithin(0.02f, expected[row]))
            << "row " << row;
    }
}

float redOf(mesh::Mesh const& mesh, uint32_t offset) {
    gfx::Material& material = *mesh.findSubMesh("hand")->items[0].material;
    // The offset counts bytes, and the load assumes no alignment.
    return cstl::loadUnaligned<float>(&material.getParameterBlock()[offset]);
}

TEST(MeshAnimation, ACopyOfALoadedMeshPlaysItsBlendFilterAndTransitions) {
    Puppet puppet;
    LoadedImage const image(puppet.finish());
    auto* const source = image.root<mesh::Mesh>();
    ASSERT_TRUE(source);
    mesh::Mesh* copy = datainstance::clone(source);

    // At 0.4 s the two blended clips stand at 0.8 and 2.4, and the weights 0.75 and 0.25 give 0.6
    // + 0.6 = 1.2.
    playFrame(*copy, 0.4f);
    expectArmAt(*copy, 0.75f * 0.8f + 0.25f * 2.4f, 1.1f, 0);

    // Halfway from that frozen pose to a quarter of the greeting.
    ASSERT_TRUE(copy->network->tryTransition("greet"));
    playFrame(*copy, 0.25f);
    expectArmAt(*copy, (1.2f + 0.5f) / 2, 1.05f, 22.5f / 2);

    // The mix is over, and the greeting stands at 0.25 + 0.55 = 0.8 s: X is 2 * 0.8 = 1.6, the
    // angle 90 * 0.8 = 72 and the red 1 - 0.8 = 0.2.
    playFrame(*copy, 0.55f);
    expectArmAt(*copy, 1.6f, 1, 72);
    EXPECT_NEAR(redOf(*copy, puppet.redOffset), 0.2f, 1e-5f);

    // The walk leaves the red unset, so it keeps the greeting's last value.
    playFrame(*copy, 0.3f);
    EXPECT_STREQ(copy->network->stateMachines.first()->currentStateName(), "move");
    // Leaves the faster clip alone. It covers 2.4 / 0.4 = 6 units a second, so 0.5 s give 3.
    copy->network->parameters->floats.params[0].value = 1;
    playFrame(*copy, 0.5f);
    expectArmAt(*copy, 3, 1.5f, 0);
    EXPECT_EQ(redOf(*copy, puppet.redOffset), 0);

    // The source has not moved so far. It still blends with 0.25 and has its red at 1, so the copy
    // has changed neither its parameters nor its material.
    playFrame(*source, 0.4f);
    expectArmAt(*source, 1.2f, 1.1f, 0);
    EXPECT_EQ(redOf(*source, puppet.redOffset), 1);
    datainstance::destroy(copy);
}

TEST(MeshAnimation, FramesAllocateNothingAndUnloadingFreesWhatTransitionsTook) {
    builder::ImageBytes const bytes = Puppet().finish().write();
    // Creates the static list in playFrame, and whatever else is set up once, before balance
    // starts to count.
    playFrame(*LoadedImage(bytes).root<mesh::Mesh>(), 0);

    support::PoolBalance const balance;
    {
        LoadedImage const image(bytes);
        auto& mesh = *image.root<mesh::Mesh>();
        struct : Listener {
            void onEvent(Event const&, EventPhase) override { ++calls; }
            int calls = 0;
        } listener;
        mesh.network->addListener(&listener, "done");
        // Comes before the allocation counter, since starting a transition may take memory. The
        // return to move happens within the counted frames and must take none.
        mesh.network->tryTransition("greet");

        support::AllocationCounter const allocations;
        for (int frame = 0; frame < 30; ++frame) {
            playFrame(mesh, 0.1f);
        }
        EXPECT_EQ(allocations.count(), 0u) << allocations.report();
        // One call for the start of the event and one for its end.
        EXPECT_EQ(listener.calls, 2);
    }
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
}

TEST(MeshAnimation, AListenerMayDestroyTheCopyOrUnloadTheImage) {
    for (bool const unloads : {false, true}) {
        std::optional<LoadedImage> image(Puppet().finish());
        mesh::Mesh* mesh =
            unloads ? image->root<mesh::Mesh>() : datainstance::clone(image->root<mesh::Mesh>());
        EventLog killer;
        EventLog late;
        // Either way mesh dangles afterwards. The logs live outside the mesh, so they can still be
        // read.
        killer.afterEach = [&] { unloads ? image.reset() : datainstance::destroy(mesh); };
        mesh->network->addListener(&killer);
        mesh->network->addListener(&late, "done");
        mesh->network->setState("greet");

        EXPECT_TRUE(playFrame(*mesh, 0.5f));
        // The two steps add up to 1.1 s, and done fires in this one. The killer was added first,
        // so late must not be called any more.
        EXPECT_FALSE(playFrame(*mesh, 0.6f));
        EXPECT_THAT(killer.heard, ElementsAre("+done"));
        EXPECT_THAT(late.heard, ElementsAre());
    }
}

TEST(MeshAnimation, SurvivesDamage) {
    builder::ImageBytes const bytes = Puppet().finish().write();
    playFrame(*LoadedImage(bytes).root<mesh::Mesh>(), 0);
    auto const attempt = [&](std::vector<std::byte>& damaged) {
        LoadedImage const image(damaged, bytes.rootOffset);
        mesh::Mesh* copy = datainstance::clone(image.root<mesh::Mesh>());
        bool const isLoaded = copy != nullptr;
        for (char const* const state : {"move", "greet", "move"}) {
            // A damaged image may load without a network, and playFrame needs one.
            if (copy && copy->network) {
                copy->network->tryTransition(state);
                playFrame(*copy, 0.7f);
            }
        }
        datainstance::destroy(copy);
        return isLoaded;
    };
    support::expectSurvivesDamage(bytes.bytes, attempt,
                                  {.maxTruncations = 50, .mutations = 2000, .expectsLoggedRefusals = false});
}

TEST(PoseApplication, SkipsWhatThePoseLacks) {
    for (bool const reports : {false, true}) {
        gfx::SceneNode nodes[3];
        ext::SceneNodeSequence::Entry const entries[] = {{"a", nodes}, {"b", nodes + 1}, {"c", nodes + 2}};
        ext::SceneNodeSequence const sequence(entries);
        // A mark that shows whether the whole matrix is written: updateNodeSequence sets it to 0,
        // while applyBones leaves the 7.
        nodes[1].editLocalMatrix().rows[2].spare = 7;
        PoseBuffer pose(2);
        pose->bones[1] = {{5, 6, 7}, builder::turn(math::vUnitZ, 90), {2, 3, 4}};

        support::LogCapture log;
        (reports ? updateNodeSequence : applyBones)(sequence, *pose);
        // Bone 0 exists but is unset, and node 2 has no bone at all in a pose of two. Both nodes
        // keep their identity matrix.
        EXPECT_EQ(nodes[0].getLocalMatrix(), math::mIdentity);
        EXPECT_THAT(nodes[1].getLocalMatrix().rows,
                    ElementsAre(IsNear(math::Vector3(0, 2, 0)), IsNear(math::Vector3(-3, 0, 0)),
                                IsNear(math::Vector3(0, 0, 4)), IsNear(math::Vector3(5, 6, 7))));
        EXPECT_EQ(nodes[1].getLocalMatrix().rows[2].spare, reports ? 0 : 7);
        EXPECT_EQ(nodes[2].getLocalMatrix(), math::mIdentity);
        EXPECT_EQ(log.count("updateNodeSequence doesn't have transform for node 2"), reports ? 1u : 0u);
    }
}

TEST(AnimationBuilder, ABoneRestsWhereItsNodeWas) {
    for (math::Vector3 const& axis : {math::vUnitX, math::vUnitY, math::vUnitZ, math::Vector3(1, 2, 3)}) {
        for (float const degrees : {40, 180}) {
            // Hard to split into turn and scale again: the scale mirrors, with a determinant of 2
            // * -1 * 3 = -6, and at 180 degrees the real part of the quaternion is 0.
            math::Matrix43 const rest = Bone{{1, 2, 3}, builder::turn(axis, degrees), {2, -1, 3}}.toMatrix();
            builder::Image image;
            builder::MeshBuilder mesh(image, "mesh");
            builder::AnimationBuilder animation(image);
            animation.addBone("bone", mesh.addNode("bone", mesh.root(), rest));
            animation.finish(animation.play(animation.addClip("rest", {})), mesh.finish());

            LoadedImage const loaded(image);
            gfx::SceneNode& node = *loaded.root<mesh::Mesh>()->findNode("bone");
            // Wipes the rest matrix, so the rows below can match only if the frame restores it.
            // The clip itself describes no bones.
            node.setLocalMatrix(math::mIdentity);
            playFrame(*loaded.root<mesh::Mesh>(), 0.5f);
            for (int row = 0; row < 4; ++row) {
                EXPECT_THAT(node.getLocalMatrix().rows[row], IsNear(rest.rows[row]));
            }
        }
    }
}

} // namespace
} // namespace anim::test
