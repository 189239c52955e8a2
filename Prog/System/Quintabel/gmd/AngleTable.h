#pragma once

// Round shapes go by steps of 15 degrees, and need no more than three decimals.
namespace gmd {

inline constexpr int stepsPerTurn = 24;

/// `step` is not negative.
constexpr float sineOfStep(int step) {
    constexpr int stepsPerHalfTurn = stepsPerTurn / 2;
    constexpr float firstHalf[stepsPerHalfTurn] = {0, 0.259f, 0.5f,   0.707f, 0.866f, 0.966f,
                                                   1, 0.966f, 0.866f, 0.707f, 0.5f,   0.259f};
    float const magnitude = firstHalf[step % stepsPerHalfTurn];
    return step % stepsPerTurn < stepsPerHalfTurn ? magnitude : -magnitude;
}

constexpr float cosineOfStep(int step) {
    return sineOfStep(step + stepsPerTurn / 4);
}

} // namespace gmd
