// The movies of the action points: the player's orbs of the weights 1 to 3, and the rival's bolt.

#include "samples/builders/Builder.h"
#include "tools/builder/swf/MovieBuilder.h"

namespace samples {
namespace {

using builder::Box;
using builder::Clip;

/// The clip "grow" brings it in, or takes it away when played backwards; "spin" is its loop. A point's
/// movie rests in frame 0, and its animations start in frame 1.
void buildOrb(Folders const& folders, std::string name, float size, gfx::Argb color) {
    builder::MovieBuilder movie(std::move(name), size, size);
    auto const disc = [&](float share, gfx::Argb tint, char const* texture) -> swf::Shape& {
        return movie.rectangle(Box::centered(size * share, size * share),
                               {.color = tint, .texture = texture});
    };

    Clip& spin = movie.clip("spin", 61);
    spin.place(disc(1.2f, color, "halo")).tween(30, {.scale = 1.15f}).tween(60, {});
    spin.place(disc(0.7f, color, "halo"));
    spin.place(disc(0.66f, gfx::opaqueWhite, "swirl")).tween(60, {.degrees = -360});
    spin.place(disc(0.42f, gfx::opaqueWhite, "halo"));

    Clip& grow = movie.clip("grow", 9);
    grow.place(spin).tween(1, {.scale = 0.1f, .alpha = 0}).tween(6, {.scale = 1.15f}).tween(8, {});
    movie.root().place(grow, {.x = size / 2, .y = size / 2});
    movie.writeTo(folders.data);
}

void buildOrbs(Folders const& folders) {
    buildOrb(folders, "orb1", 120, 0xFF38B8FF);
    buildOrb(folders, "orb2", 155, 0xFF50FFA8);
    buildOrb(folders, "orb3", 195, 0xFFFFB830);
    buildOrb(folders, "bolt", 240, 0xFFFF2848);
}

Builder const orbs(buildOrbs);

} // namespace
} // namespace samples
