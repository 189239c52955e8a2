// The rival: a wizard with the animation states "idle", "cast", "hurt" and "fall", and the node "gem" on his
// staff.

#include "samples/builders/Lathe.h"
#include "samples/builders/Model.h"

#include <cmath>

namespace samples {
namespace {

using builder::BoneMotion;
using builder::ClipDescription;
using builder::keyframes;
using builder::turn;
using math::vUnitX;
using math::vUnitY;
using math::vUnitZ;

builder::MeshMaterial const cloth = {{0.66f, 0.13f, 0.24f, 1}};
builder::MeshMaterial const felt = {{0.3f, 0.2f, 0.62f, 1}};
builder::MeshMaterial const gold = {{1, 0.76f, 0.3f, 1}};
builder::MeshMaterial const hair = {{0.92f, 0.92f, 1, 1}};
builder::MeshMaterial const skin = {{0.9f, 0.7f, 0.6f, 1}};
builder::MeshMaterial const eye = {{0.1f, 0.12f, 0.3f, 1}};
builder::MeshMaterial const wood = {{0.45f, 0.28f, 0.16f, 1}};
// Colours above 1 stay bright in any light.
builder::MeshMaterial const gemLight = {{0.9f, 1.8f, 3, 1}};

// The face looks along +Z, where the eyes, the nose and the beard sit. All pieces hang on the bone
// "head", so they follow its nod together.
void addHead(Model& warden, gfx::SceneNode& body) {
    gfx::SceneNode& head = warden.addBone("head", body, {0, 1.95f, 0});
    warden.addPiece(head, {}, ball(0.29f), skin);
    warden.addPiece(head, {-0.11f, 0.05f, 0.25f}, ball(0.035f), eye);
    warden.addPiece(head, {0.11f, 0.05f, 0.25f}, ball(0.035f), eye);
    warden.addPiece(head, {0, -0.02f, 0.3f}, ball(0.06f), skin);
    // Starts and ends at radius 0, which closes the beard at its tip and at its top.
    warden.addPiece(head, {0, -0.06f, 0.36f},
                    lathe({{0, -0.8f}, {0.2f, -0.42f}, {0.23f, -0.2f}, {0, -0.04f}}, 7), hair);
    warden.addPiece(head, {0, 0, -0.1f}, lathe({{0.4f, -0.3f}, {0.29f, 0.22f}}, 9), hair);
    // The first two points have the same height, which makes the flat underside of the brim. From
    // there the hat narrows to its tip at 0.92.
    warden.addPiece(head, {0, 0.22f, 0},
                    lathe({{0, 0}, {0.62f, 0}, {0.31f, 0.1f}, {0.16f, 0.5f}, {0, 0.92f}}, 12), felt);
    // The band's upper edge is 0.19 above the brim, where the hat's radius is about 0.28. At 0.29
    // the band just stands out; a thinner one would sink into the felt.
    warden.addPiece(head, {0, 0.31f, 0}, lathe({{0.33f, 0}, {0.29f, 0.1f}}, 12), gold);
}

/// Hangs down from its shoulder. Gives the hand.
gfx::SceneNode& addArm(Model& warden, gfx::SceneNode& body, std::string const& name, float x) {
    // The bone sits in the shoulder and the sleeve extends below it, so turning the bone swings
    // the arm. through() keys these bones by name: a change to "Arm" or "Hand" has to be made
    // there too.
    gfx::SceneNode& arm = warden.addBone(name + "Arm", body, {x, 1.58f, 0.05f});
    // The profile begins inside the sleeve, at -0.62, and goes down to the rim at -0.68, so the
    // cuff is hollow.
    warden.addPiece(arm, {}, lathe({{0, -0.62f}, {0.22f, -0.68f}, {0.12f, 0}, {0, 0.08f}}, 8), cloth);
    warden.addPiece(arm, {}, lathe({{0.235f, -0.69f}, {0.22f, -0.6f}}, 8), gold);
    // The ball's top is at -0.76 + 0.1 = -0.66, just inside the cuff, so no gap shows at the
    // wrist.
    gfx::SceneNode& hand = warden.addBone(name + "Hand", arm, {0, -0.76f, 0});
    warden.addPiece(hand, {}, ball(0.1f), skin);
    return hand;
}

void addFigure(Model& warden) {
    // The parent of the head and the arms, so its lean and its rise carry the whole figure.
    gfx::SceneNode& body = warden.addBone("body", warden.root(), {0, 0.12f, 0});
    warden.addPiece(body, {}, lathe({{0, 0}, {0.72f, 0}, {0.5f, 0.55f}, {0.36f, 1.1f}, {0.42f, 1.6f}}, 12),
                    cloth);
    warden.addPiece(body, {}, lathe({{0.74f, -0.01f}, {0.69f, 0.12f}}, 12), gold);
    warden.addPiece(body, {}, lathe({{0.4f, 1}, {0.385f, 1.12f}}, 12), gold);
    warden.addPiece(body, {}, lathe({{0.6f, 1.45f}, {0.48f, 1.7f}, {0.15f, 1.84f}}, 12), felt);
    addHead(warden, body);
    addArm(warden, body, "free", 0.42f);

    gfx::SceneNode& hand = addArm(warden, body, "staff", -0.42f);
    // The origin is the grip: the staff reaches 1 below the hand and 1.25 above it. The last point
    // lies lower than the rim before it and hollows the top into a cup beneath the gem.
    warden.addPiece(hand, {}, lathe({{0.025f, -1}, {0.04f, 1.1f}, {0.12f, 1.25f}, {0, 1.2f}}, 6), wood);
    warden.addPiece(warden.addBone("gem", hand, {0, 1.48f, 0}), {}, crystal(0.13f, 0.44f), gemLight);
}

/// The whole figure at one moment. Angles are in degrees.
struct Stance {
    // Added to the body's own place, upwards.
    float height = 0;
    /// Forwards.
    float lean = 0;
    // Tilt of the head against the body. through() takes 10 from it, so 0 still gives -10.
    float nod = 0;
    /// Away from the body.
    float staffArm = 42;
    float freeArm = 25;
    // Stretches the body in height only: 0.6 squashes it to 60 percent.
    float size = 1;
};

/// Eases from stance to stance, and has the event "end".
ClipDescription through(std::vector<builder::Keyframe<Stance>> const& stances) {
    // Tracks by bone name. Each stance adds a key to all five, so they share their times.
    std::map<std::string, std::vector<builder::Keyframe<BoneMotion>>> keys;
    for (auto const& [seconds, stance] : stances) {
        keys["body"].push_back({seconds,
                                {.offset = vUnitY * stance.height,
                                 .rotation = turn(vUnitX, stance.lean),
                                 .scale = {1, stance.size, 1}}});
        keys["head"].push_back({seconds, {.rotation = turn(vUnitX, stance.nod - 10)}});
        keys["freeArm"].push_back({seconds, {.rotation = turn(vUnitZ, stance.freeArm)}});
        // The arms hang on opposite sides of the body, so the same outward angle needs opposite
        // signs. The wrist undoes the arm's turn: at rest the arm has -42 and the wrist 42 + 4,
        // which leaves a tilt of 4 degrees, whatever the stance.
        keys["staffArm"].push_back({seconds, {.rotation = turn(vUnitZ, -stance.staffArm)}});
        // The wrist keeps the staff upright.
        keys["staffHand"].push_back({seconds, {.rotation = turn(vUnitZ, stance.staffArm + 4)}});
    }

    // The last stance sets the length, so the list must not be empty and has to be in order of
    // time.
    float const duration = stances.back().seconds;
    // The event lies on the very last moment, so a state that waits for it plays its clip to the
    // end.
    ClipDescription clip = {.duration = duration, .events = {{"end", {{duration, duration}}}}};
    for (auto const& [bone, track] : keys) {
        clip.bones[bone] = keyframes(track);
    }
    return clip;
}

anim::Node& addStates(builder::AnimationBuilder& animation) {
    Stance const rest;
    Stance const breath = {.height = 0.1f, .nod = -3, .staffArm = 48, .freeArm = 33};
    Stance const thrust = {.height = 0.25f, .lean = 10, .staffArm = 100, .freeArm = 110};
    Stance const recoil = {.height = 0.15f, .lean = -14, .nod = 4, .staffArm = 75, .freeArm = 80};
    // The body sinks and shrinks while the head drops forwards.
    Stance const heap = {.height = -0.1f, .lean = 14, .nod = 38, .staffArm = 62, .freeArm = 45, .size = 0.6f};

    // Starts and ends in the same stance, so the loop has no jump.
    auto& idle = animation.addClip("idle", through({{0, rest}, {1.4f, breath}, {2.8f, rest}}));
    // The same stance twice holds the pose, here from 0.2 to 0.5 seconds.
    auto& cast = animation.addClip("cast", through({{0, rest}, {0.2f, thrust}, {0.5f, thrust}, {1, rest}}));
    auto& hurt = animation.addClip("hurt", through({{0, rest}, {0.1f, recoil}, {0.6f, rest}}));
    auto& fall = animation.addClip("fall", through({{0, rest}, {0.15f, recoil}, {0.8f, heap}}));

    auto& machine = animation.stateMachine();
    animation.addState(machine, "idle", &animation.loop(idle));
    animation.addState(machine, "cast", &animation.play(cast));
    animation.addState(machine, "hurt", &animation.play(hurt));
    animation.addState(machine, "fall", &animation.play(fall));
    // Both states return to "idle" by themselves at their event "end". "fall" has no transition,
    // so the machine does not leave it and the wizard stays down.
    for (char const* state : {"cast", "hurt"}) {
        animation.addTransition(machine, "idle", state, {.mixTime = 0.08f});
        animation.addTransition(machine, state, "idle",
                                {.mixTime = 0.2f, .event = "end", .isAutomatic = true});
    }
    return machine;
}

void buildWarden(Folders const& folders) {
    Model warden("warden");
    addFigure(warden);
    warden.addAmbientLight({0.4f, 0.38f, 0.55f, 1});
    warden.addSunlight({5, 4, 4}, {0.95f, 0.8f, 0.65f, 1});
    warden.addSunlight({-5, -1, 2}, {0.1f, 0.35f, 0.6f, 1});
    // The clips are made after addFigure(), since every bone has to come before the first clip.
    warden.write(folders, addStates(warden.animation()));
}

Builder const warden(buildWarden);

} // namespace
} // namespace samples
