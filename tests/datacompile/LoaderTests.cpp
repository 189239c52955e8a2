/*
 * Builds images, loads them in place and checks what the loader makes of sound, hand-written and
 * damaged bytes. The sample types follow the loading protocol: constructors taking an Input run
 * over the stored bytes, turn stored distances into pointers and record objects, after which the
 * post-create hooks run. Loaded pairs a load with an unload, while describeScene, summary and
 * sceneSummary give a scene with many kinds of field and the text expected from walking it. Hooks
 * write to one shared trace, so tests that compare it clear it first.
 */
#include "cstl/ArrayRuntime.h"
#include "cstl/ByteWriter.h"
#include "cstl/ImageArrayPooled.h"
#include "cstl/StringF.h"
#include "cstl/WeakHandle.h"
#include "datacompile/Loader.h"
#include "datacompile/ext/sbf2/InPlace.h"
#include "fs/FileStreamMem.h"
#include "ovs/Log.h"
#include "tests/support/damage/Damage.h"
#include "tests/support/data/AlignedImage.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tools/builder/Image.h"

#include <gtest/gtest.h>

using datacompile::Input;

namespace sample {

/// What the hooks did, in order.
cstl::StringF<256> trace;

void note(char event, char subject) {
    char const text[] = {event, subject, ' ', '\0'};
    trace.append(text);
}

struct Part {
    // Leaves name alone: its value already lies in the memory the object is built over.
    explicit Part(Input& in) { in.record(this); }

    void _PostCreator() { note('+', name); }
    void _Destructor() { note('-', name); }

    char name;
};

/// Inherits hooks, but has none of its own.
struct Middle : Part {
    // Base and member record themselves before this body runs, which puts parts ahead of their
    // owner in the order of the hooks.
    explicit Middle(Input& in) : Part(in), member(in) { in.record(this); }

    Part member;
};

struct Whole {
    // Bits 0 and 2 are set, so _PostCreator runs in two passes over the image.
    static constexpr uint8_t postCreatePhases = 0b101;

    explicit Whole(Input& in) : middle(in) {}

    void _PostCreator() { note('+', name); }
    void _Destructor() { note('-', name); }

    Middle middle;
    char name;
};

struct Shape : cstl::RefObject {
    explicit Shape(Input& in) : RefObject(in) { in.record(this); }

    virtual float area() const = 0;
};

struct Rectangle final : cstl::ExclusiveBidirectionalList<Rectangle>::Item, Shape {
    explicit Rectangle(Input& in) : Item(in), Shape(in) { in.record(this); }

    float area() const override { return width * height; }

    float width;
    float height;
};

struct Scene {
    // Members that relocate themselves take the input in the initialiser list; the two raw
    // pointers need explicit calls. The stored value of selected is kept, whereas visits starts at
    // 0 whatever the image holds.
    explicit Scene(Input& in)
        : title(in),
          tag(in),
          shapes(in),
          rectangles(in),
          favourites(in),
          first(in),
          weights(in),
          mask(in),
          code(in),
          visits(0) {
        in.relocateString(note);
        in.relocate(stops);
        in.record(this);
    }

    // summary indexes shapes with selected, so an image that breaks this rule is refused. An empty
    // shapes array fails for any value.
    bool _Validator() const { return selected < shapes.size(); }

    cstl::StringDC<char> title;
    str::Prop tag;
    cstl::ArrayRuntime<cstl::Pointer<Shape>> shapes;
    cstl::ExclusiveBidirectionalList<Rectangle> rectangles;
    cstl::BidirectionalList<cstl::Pointer<Shape>> favourites;
    cstl::RefPtr<Shape> first;
    cstl::ImageArrayPooled<float> weights;
    cstl::BitSet mask;
    cstl::StringF<8> code;
    char const* note;
    cstl::ArrayRuntime<uint32_t>* stops;
    uint32_t selected;
    uint32_t visits;
};

// Gives the size and offsets for four-byte pointers: note at 84 takes four bytes, so stops follows
// at 88, and visits at 96 ends the 100 bytes. Reordering or resizing a member changes the stored
// form as well.
IMAGE_LAYOUT(Scene, 100, (title, 0), (tag, 8), (shapes, 12), (rectangles, 20), (favourites, 32), (first, 48),
             (weights, 52), (mask, 64), (code, 76), (note, 84), (stops, 88), (selected, 92), (visits, 96));

/// Refers to lists that are objects in their own right.
struct Groups {
    explicit Groups(Input& in) {
        in.relocate(shapes);
        in.relocate(rectangles);
    }

    cstl::BidirectionalList<cstl::Pointer<Shape>>* shapes;
    cstl::ExclusiveBidirectionalList<Rectangle>* rectangles;
};

struct Link {
    explicit Link(Input& in) {
        in.relocate(next);
        in.relocateString(text);
    }

    Link* next;
    char const* text;
};

/// Has more parts than the loader has room for.
struct Crowd {
    explicit Crowd(Input& in) {
        for (char const& member : members) {
            in.record(&member);
        }
    }

    char members[1024];
};

/// Keeps what its importer passes on.
struct Import {
    explicit Import(Input& in) : context(datacompile::ext::sbf2::importContext()) { in.record(this); }

    datacompile::ext::sbf2::ImportContext context;
};

} // namespace sample

// Ties a type's id to the code that builds it. Middle is absent because here it occurs only inside
// Whole.
DATACOMPILE_REGISTER(sample::Part);
DATACOMPILE_REGISTER(sample::Whole);
DATACOMPILE_REGISTER(sample::Shape);
DATACOMPILE_REGISTER(sample::Rectangle);
DATACOMPILE_REGISTER(sample::Scene);
DATACOMPILE_REGISTER(sample::Groups);
DATACOMPILE_REGISTER(sample::Link);
DATACOMPILE_REGISTER(sample::Crowd);
DATACOMPILE_REGISTER(sample::Import);
// Shares its id with the pointers to shapes, and must not be used to build them.
DATACOMPILE_REGISTER(cstl::Pointer<sample::Link>);

namespace {

using namespace sample;

/// An image in memory that is unloaded at the end of the scope.
struct Loaded {
    explicit Loaded(std::span<std::byte const> bytes) : memory(bytes), loader(memory.data(), memory.size()) {}
    // Runs before the members are destroyed, so the bytes are still there. Failed loads come
    // through here too, as does memory that was already unloaded.
    ~Loaded() { datacompile::Unloader(memory.data(), memory.size()); }

    // Comes first because the loader is constructed on these bytes, which must also outlive it.
    support::AlignedImage memory;
    datacompile::Loader loader;
};

// Each rectangle is 2 wide and one higher than the last, because its height uses the list's size
// before it is appended: areas 2, 4 and 6. The result refers into the image, so tests can spoil
// single fields before writing, and the image must outlive it.
Scene& describeScene(builder::Image& image) {
    auto& scene = image.add<Scene>();
    image.setText(scene.title, "Title");
    image.setText(scene.tag, "tag");
    image.setText(scene.note, "note");
    image.setArray(scene.weights, {0.5f, 1.5f}, 16);
    image.makeBits(scene.mask, 9).set(8);
    scene.code = "code";
    scene.selected = 1;
    for (auto& pointer : image.makeArray(scene.shapes, 3)) {
        auto& rectangle = image.add<Rectangle>();
        rectangle.width = 2;
        rectangle.height = 1 + scene.rectangles.size();
        image.link(pointer, rectangle);
        image.append(scene.rectangles, rectangle);
    }
    image.link(image.append(scene.favourites), scene.shapes[2].get());
    image.link(image.append(scene.favourites), scene.shapes[0].get());
    image.link(scene.first, scene.shapes[0].get());
    image.link(scene.stops, image.add<cstl::ArrayRuntime<uint32_t>>());
    image.setArray(*scene.stops, {10, 20});
    return scene;
}

/// Follows everything in a scene.
std::string summary(Scene const& scene) {
    // Links in a damaged image may load as null, so pointers are tested: a missing shape prints
    // -1, a missing note or stops prints nothing. Indexing with selected needs no test here
    // because _Validator has checked it.
    std::ostringstream text;
    auto const area = [&](Shape const* shape) { text << ' ' << (shape ? shape->area() : -1); };
    text << scene.title.view() << ' ' << scene.tag.view() << ' ' << (scene.note ? scene.note : "") << ' '
         << scene.code.view() << ' ' << scene.mask.test(8);
    std::ranges::for_each(scene.shapes, area);
    area(scene.shapes[scene.selected]);
    area(scene.first.get());
    std::for_each(scene.favourites.begin(), scene.favourites.end(), area);
    for (Rectangle const& rectangle : scene.rectangles) {
        area(&rectangle);
    }
    for (float const weight : scene.weights) {
        text << ' ' << weight;
    }
    for (uint32_t const stop : scene.stops ? std::span(*scene.stops) : std::span<uint32_t>()) {
        text << ' ' << stop;
    }
    return text.str();
}

// After the mask bit come the shapes 2 4 6, the selected 4, first 2, favourites 6 2, the list 2 4
// 6, then weights and stops.
constexpr char const* sceneSummary = "Title tag note code 1 2 4 6 4 2 6 2 2 4 6 0.5 1.5 10 20";

builder::ImageBytes sceneImage() {
    builder::Image image;
    describeScene(image);
    return image.write();
}

TEST(ImageLoader, BuildsEveryKindOfFieldAndReleasesWhatItTook) {
    auto const image = sceneImage();
    size_t const internedBefore = str::PropManager::size();
    cstl::WeakPtr<Shape> handle;
    {
        Loaded const loaded(image.bytes);
        Scene* const scene = loaded.loader.getObject<Scene>(image.rootOffset);
        ASSERT_TRUE(scene);
        EXPECT_EQ(loaded.loader.size(), image.bytes.size());
        EXPECT_EQ(loaded.loader.getObject<Link>(image.rootOffset), nullptr);
        EXPECT_EQ(summary(*scene), sceneSummary);
        EXPECT_EQ(scene->tag, str::Prop("tag"));
        // The pointers in shapes and the links of the lists do not count as owners; first alone
        // does.
        EXPECT_EQ(scene->first->getRefCount(), 1u);
        EXPECT_EQ(reinterpret_cast<uintptr_t>(scene->weights.data()) % 16, 0u);
        EXPECT_EQ(datacompile::AutoRegister<Rectangle>::record.objectCount, 3u);

        char const* const storedTitle = scene->title.data();
        // The new text must go to another buffer; writing it into the image would change
        // storedTitle.
        scene->title = "New";
        EXPECT_STREQ(storedTitle, "Title");
        handle = scene->shapes[1].get();
    }
    EXPECT_FALSE(handle);
    EXPECT_EQ(str::PropManager::size(), internedBefore);
}

TEST(ImageLoader, RunsPartsBeforeOwnersInEachPassAndDestroysInReverse) {
    builder::Image image;
    for (std::string_view const names : {"abW", "cdX"}) {
        auto& whole = image.add<Whole>();
        whole.middle.name = names[0];
        whole.middle.member.name = names[1];
        whole.name = names[2];
    }
    auto const bytes = image.write().bytes;
    trace.clear();
    {
        Loaded const loaded(bytes);
        // The first pass covers each Whole with its parts, parts first; the second repeats only W
        // and X. Middle inherits its hooks from the part named a, yet a appears once.
        EXPECT_EQ(trace.view(), "+a +b +W +c +d +X +W +X ");
        trace.clear();
        // The end of the scope unloads the same memory again, and the expected trace shows that
        // nothing is destroyed twice.
        datacompile::Unloader(loaded.memory.data(), loaded.memory.size());
    }
    EXPECT_EQ(trace.view(), "-X -d -c -W -b -a ");
}

TEST(ImageLoader, LooksForTheEndOfASharedTextOnlyOnce) {
    builder::Image image;
    auto const links = image.addArray<Link>(100'000);
    // Scanning to the end from each of 100,000 links would take about 4 * 10^11 steps, so the
    // loader has to remember an end it has found.
    auto const text = image.addArray<char>(4'000'000);
    std::ranges::fill(text, 'x');
    for (size_t index = 0; index < links.size(); ++index) {
        image.link(links[index].text, &text[index]);
    }
    text.back() = '\0';
    EXPECT_TRUE(Loaded(image.write().bytes).loader.isLoaded());
    // Moves the terminator to the front: the first link now has an empty text, while the others
    // run past the end.
    text.front() = std::exchange(text.back(), 'x');
    EXPECT_FALSE(Loaded(image.write().bytes).loader.isLoaded());
}

TEST(ImageLoader, RefusesAnEndlessTextToIntern) {
    for (size_t const length : {65535, 65536}) {
        builder::Image image;
        image.setText(describeScene(image).tag, std::string(length, 'x'));
        EXPECT_EQ(Loaded(image.write().bytes).loader.isLoaded(), length == 65535);
    }
}

TEST(ImageLoader, BoundsTheChecksOfSharedElements) {
    // 100 scenes sharing 10,000 pointers make a million checks, which is allowed; 3400 scenes make
    // 34 million, which is not.
    for (size_t const sceneCount : {100, 3400}) {
        builder::Image image;
        auto const pointers = image.addArray<cstl::Pointer<Shape>>(10'000);
        for (Scene& scene : image.addArray<Scene>(sceneCount)) {
            image.linkArray(scene.shapes, pointers);
        }
        EXPECT_EQ(Loaded(image.write().bytes).loader.isLoaded(), sceneCount == 100);
    }
}

std::vector<std::byte> words(std::initializer_list<uint32_t> values) {
    std::vector<std::byte> bytes;
    for (uint32_t const value : values) {
        cstl::ByteWriter(bytes).write(value);
    }
    return bytes;
}

TEST(ImageLoader, LoadsAnImageAssembledByHand) {
    // Two links that designate each other, aligned to 16, and the text "hi" for the first. 0xCA812B0F is the
    // CRC-32 of "sample::Link".
    auto const narrow =
        words({0x204, 0xCA812B0F, 16, 0, 4, 0, 0, 0, /* 32: */ 8, 12, 0x7FFFFFF8, 0, /* 48: */ 0x6968});
    auto const wide = words({0x204, 0xCA812B0F, 32, 0, 4, 0, 0, 0, /* 32: */ 16, 0, 24, 0, 0x7FFFFFF0, 0, 0,
                             0, /* 64: */ 0x6968});
    // A stored pointer is a distance from its own field, kept in 31 bits. In narrow, the field at
    // 32 holds 8 and leads to 40, the second link; the one at 40 holds 0x7FFFFFF8, or -8, and
    // leads back to 32. The text field at 36 holds 12 and leads to 48. Zero stays null.
    auto const& bytes = cstl::hasBindingLayout ? narrow : wide;
    Loaded const loaded(bytes);
    Link const* const link = loaded.loader.getObject<Link>(32);
    ASSERT_TRUE(link);
    EXPECT_EQ(loaded.loader.size(), bytes.size());
    EXPECT_STREQ(link->text, "hi");
    EXPECT_EQ(link->next, link + 1);
    EXPECT_EQ(link->next->next, link);
    EXPECT_EQ(link->next->text, nullptr);

    // This image has no objects and ends after 8 bytes, so the third word lies outside it and must
    // not matter.
    Loaded const empty(words({3, 0, 0xFFFFFFFF}));
    EXPECT_TRUE(empty.loader.isLoaded());
    EXPECT_EQ(empty.loader.size(), 8u);
}

TEST(ImageLoader, ReportsTheSizeButFailsForAnUnknownClass) {
    support::LogCapture log;
    trace.clear();
    {
        Loaded const loaded(words({0x200, 0x1234, 4, rtti::typeId<Part>, 1, 0, 'p'}));
        EXPECT_FALSE(loaded.loader.isLoaded());
        EXPECT_EQ(loaded.loader.size(), 25u);
    }
    // The Part was never post-created, yet unloading destroys it, so _Destructor has to cope with
    // an aborted load.
    EXPECT_EQ(trace.view(), "-p ");
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "Requested rtti record not found in table -  0x1234"))
        << log.text();
    EXPECT_TRUE(log.contains(ovs::MSG_FATAL, "Some rtti records not found in table, aborting load"));
}

TEST(ImageLoader, RefusesBadHeaders) {
    uint32_t const link = rtti::typeId<Link>;
    // In the third case the sizes 0xFFFFFFFC and 8 add up to 4 in 32 bits, exactly what follows
    // the header, so a wrapped sum would seem to fit. In the last case the size is correct, but
    // the two bytes before it put the link off its alignment.
    std::pair<std::vector<std::byte>, char const*> const cases[] = {
        {words({32}), "bad header"},
        {words({0xFFFFFF00, 0, 0}), "bad header"},
        {words({0x200, 0, 0xFFFFFFFC, 0, 8, 0}), "do not fit"},
        {words({0x103, link, sizeof(Link) + 4, 0, 0, 0, 0, 0, 0}), "off its stride"},
        {words({0x203, 0, 2, link, sizeof(Link), 0, 0, 0, 0, 0, 0}), "off its stride"},
    };
    for (auto const& [bytes, message] : cases) {
        support::LogCapture log;
        EXPECT_FALSE(Loaded(bytes).loader.isLoaded());
        EXPECT_TRUE(log.contains(message)) << message << "\n" << log.text();
    }
}

TEST(ImageLoader, LogsLittleWhenADamagedHeaderTakesDataForClasses) {
    builder::Image image;
    image.addCopy(std::vector<uint32_t>(100'000, 0xFF204060), 16);
    image.add<Link>();
    auto const bytes = image.write().bytes;
    for (size_t const countByte : {1, 2}) {
        auto damaged = bytes;
        // Raises the class count to at least 128 or 32,768, so the repeated word is read as ids
        // and sizes. A message for each of them would flood the log.
        damaged[countByte] = std::byte{0x80};
        support::LogCapture log;
        EXPECT_FALSE(Loaded(damaged).loader.isLoaded());
        EXPECT_LT(log.texts().size(), 10u);
    }
}

TEST(ImageLoader, PassesOverInterfacesUnlessAPointerDesignatesOne) {
    uint32_t const pointer = rtti::typeId<cstl::Pointer<Shape>>;
    constexpr uint32_t size = sizeof(void*);
    // Zero leaves the pointer null; the pointer's own size makes it designate the Shape right
    // behind it.
    for (uint32_t const distance : {0u, size}) {
        support::LogCapture log;
        Loaded const loaded(words({0x203, pointer, size, rtti::typeId<Shape>, sizeof(Shape), 0,
                                   /* 24: */ distance, 0, 0, 0, 0, 0}));
        EXPECT_EQ(loaded.loader.isLoaded(), distance == 0) << log.text();
        EXPECT_TRUE(log.contains(ovs::MSG_FATAL, "Attempt to create interface"));
    }
}

TEST(ImageLoader, BuildsListsForWhoeverRefersToThem) {
    for (bool const isSound : {true, false}) {
        builder::Image image;
        auto& groups = image.add<Groups>();
        auto& rectangle = image.add<Rectangle>();
        auto& shapes = image.add<cstl::BidirectionalList<cstl::Pointer<Shape>>>();
        auto& rectangles = image.add<cstl::ExclusiveBidirectionalList<Rectangle>>();
        image.link(groups.shapes, shapes);
        image.link(groups.rectangles, rectangles);
        image.append(rectangles, rectangle);
        // Going through void* keeps the address unadjusted, so the sound case relies on Shape
        // lying at the start of Rectangle.
        auto* const value = isSound ? &rectangle : static_cast<void*>(&image.add<Link>());
        image.link(image.append(shapes), static_cast<Shape*>(value));

        Loaded const loaded(image.write().bytes);
        EXPECT_EQ(loaded.loader.isLoaded(), isSound);
    }
}

TEST(ImageLoader, RefusesATypeThatWouldOverflowItsTables) {
    auto bytes = words({0x100, rtti::typeId<Crowd>, sizeof(Crowd)});
    bytes.resize(bytes.size() + sizeof(Crowd));
    support::LogCapture log;
    EXPECT_FALSE(Loaded(bytes).loader.isLoaded());
    EXPECT_TRUE(log.contains("too many nested objects"));
}

TEST(ImageLoader, RefusesObjectsThatCouldNotBeUsedSafely) {
    using Spoiler = void (*)(builder::Image&, Scene&);
    // Static, so that the lambdas below can use it without capturing; a capture would keep them
    // from converting to Spoiler.
    static auto const other = [](builder::Image& image) { return static_cast<void*>(&image.add<Link>()); };
    // Each entry changes one thing in an otherwise sound scene, so the refusal can be put down to
    // it. The last one exercises the validator: with three shapes, 3 is the first bad index.
    Spoiler const spoilers[] = {
        [](auto& image, Scene& scene) { image.link(scene.shapes[1], static_cast<Shape*>(other(image))); },
        [](auto& image, Scene& scene) {
            image.link(scene.favourites.back(), static_cast<Shape*>(other(image)));
        },
        [](auto& image, Scene& scene) {
            image.linkArray(scene.weights, {scene.weights.data(), 1000});
        },
        [](auto& image, Scene& scene) {
            image.linkArray(scene.weights, {static_cast<float*>(other(image)), 2});
        },
        [](auto& image, Scene& scene) {
            image.linkArray(*scene.stops, {scene.stops->data(), 5});
        },
        [](auto& image, Scene& scene) { image.link(scene.note, scene.code.c_str()); },
        [](auto& image, Scene& scene) { image.append(scene.rectangles, *scene.rectangles.first()); },
        [](auto&, Scene& scene) { std::memset(scene.code.data(), 'x', 8); },
        [](auto&, Scene& scene) { scene.selected = 3; },
    };
    for (Spoiler const& spoil : spoilers) {
        builder::Image image;
        spoil(image, describeScene(image));
        support::LogCapture log;
        EXPECT_FALSE(Loaded(image.write().bytes).loader.isLoaded()) << &spoil - spoilers;
        EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "Refusing a damaged image"));
    }
}

TEST(ImageLoader, SurvivesDamage) {
    auto const image = sceneImage();
    auto const attempt = [&](std::vector<std::byte>& bytes) {
        Loaded const loaded(bytes);
        // A changed image may still load, and then everything reachable from the scene must be
        // usable, so it is walked in full.
        if (Scene const* const scene = loaded.loader.getObject<Scene>(image.rootOffset)) {
            summary(*scene);
        }
        return loaded.loader.isLoaded();
    };
    support::expectSurvivesDamage(image.bytes, attempt, {.mutations = 5000});
}

TEST(ImageLoader, AllocatesNothingForEachObject) {
    builder::Image image;
    auto const links = image.addArray<Link>(1000);
    for (Link& link : links) {
        image.link(link.next, links.front());
    }
    support::AlignedImage const memory(image.write().bytes);
    support::AllocationCounter allocations;
    EXPECT_TRUE(datacompile::Loader(memory.data(), memory.size()).isLoaded());
    // A thousand links may cost one allocation in total, not one each.
    EXPECT_LE(allocations.count(), 1u);
}

TEST(InPlaceImage, IsLoadedAndDestroyedInsideAChunk) {
    namespace sbf2 = datacompile::ext::sbf2;
    builder::Image image;
    describeScene(image);
    // Five bytes precede the image and eight follow it, so the reader has to stop at end, not at
    // the end of the file.
    builder::Bytes file(5);
    image.appendInPlace(file);
    size_t const end = file.size();
    file.resize(end + 8);

    support::AlignedImage const memory(file);
    fs::FILE_STREAM_MEM_CONST reader(memory.data(), memory.size());
    reader.Seek(5, fs::FS_SEEK_SET);
    Scene const* const scene = sbf2::loadInPlace<Scene>(nullptr, memory.bytes(), reader);
    ASSERT_TRUE(scene);
    EXPECT_EQ(summary(*scene), sceneSummary);
    EXPECT_EQ(reader.Tell(), end);
    reader.Seek(5, fs::FS_SEEK_SET);
    EXPECT_EQ(sbf2::destroyInPlace(memory.bytes(), reader), end);
    EXPECT_TRUE(scene->tag.isNull());

    support::AlignedImage const second(file);
    size_t const internedBefore = str::PropManager::size();
    reader.Seek(5, fs::FS_SEEK_SET);
    EXPECT_EQ(sbf2::loadInPlace<Link>(nullptr, second.bytes(), reader), nullptr);
    // Asking for the wrong root type must also undo the scene that was built, including its
    // interned tag.
    EXPECT_EQ(str::PropManager::size(), internedBefore);
}

TEST(InPlaceImage, KnowsItsImportersContextOnlyWhileItIsBuilt) {
    namespace sbf2 = datacompile::ext::sbf2;
    builder::Image image;
    image.add<Import>();
    builder::Bytes file;
    image.appendInPlace(file);
    support::AlignedImage const memory(file);
    fs::FILE_STREAM_MEM_CONST reader(memory.data(), memory.size());
    Import const* const import = sbf2::loadInPlace<Import>(&image, memory.bytes(), reader, 7);
    ASSERT_TRUE(import);
    EXPECT_EQ(import->context.allocator, &image);
    EXPECT_EQ(import->context.userValue, 7u);
    EXPECT_EQ(sbf2::importContext().allocator, nullptr);
}

TEST(ImageBuilder, WritesTheSameBytesEveryTime) {
    builder::Image first;
    builder::Image second;
    describeScene(first);
    describeScene(second);
    auto const bytes = first.write().bytes;
    // The two builders keep their objects at different addresses, so an address left in the bytes
    // would make them differ.
    EXPECT_EQ(bytes, second.write().bytes);
    EXPECT_NE(cstl::asText(bytes).find("vtbl"), std::string_view::npos);
}

TEST(ImageBuilder, StopsAtAPointerThatWasNotLinked) {
    builder::Image image;
    auto& link = image.add<Link>();
    EXPECT_DEATH(image.link(link.text, "outside"), "not part of the image");
    // Without the binding layout a field takes a plain pointer, so the mistake shows only when the
    // image is written.
    if (!cstl::hasBindingLayout) {
        link.next = &link;
        EXPECT_DEATH(image.write(), "assigned instead of linked");
    }
}

} // namespace
