/*
 * Checks the registry, files, folders and phone settings against real files. The tests prepare and
 * inspect "data/..." through the fixture's root, while the platform's calls reach the same folder
 * as "/Home/...". What was saved is read back through a second object or from the file itself, so
 * a value that stayed in memory cannot pass. One test runs a separate program, because it has to
 * kill the process that saves.
 */
#include "platform/app/AppRegistry.h"
#include "platform/io/Directory.h"
#include "platform/io/File.h"
#include "platform/system/SettingInfo.h"
#include "tests/support/installation/Installation.h"
#include "tests/support/program/Program.h"

#include <csignal>

using namespace Tizen;
using Base::String;
using Storage = support::Installation;

// Each text serves as key and as value, so both go through the escaping. The texts hold what has a
// meaning in the file: the equals sign, brackets, the comment sign, line ends, backslashes and
// outer blanks.
TEST_F(Storage, RegistryKeepsAnyTextOnceSaved) {
    std::vector<String> const texts = {"plain",        " outer blanks ",    "a=b",    "[x]", "#no comment",
                                       "two\nlines\r", "back\\n\\x41slash", "größe 😀"};
    App::AppRegistry registry;
    for (String const& text : texts) {
        // Set changes only a key that exists, so it has to fail before Add creates the key.
        EXPECT_EQ(registry.Set(text, text), Result::KeyNotFound);
        EXPECT_EQ(registry.Add(text, text), Result::Success);
    }
    EXPECT_EQ(registry.Add("plain", "again"), Result::KeyAlreadyExists);
    EXPECT_EQ(registry.Set("", "value"), Result::InvalidArgument);
    EXPECT_EQ(registry.Save(), Result::Success);
    // Removed after Save, so only in memory. The loop below still expects "plain", which shows
    // that the second registry comes from the file.
    EXPECT_EQ(registry.Remove("plain"), Result::Success);

    App::AppRegistry const reloaded;
    for (String const& text : texts) {
        String value;
        EXPECT_EQ(reloaded.Get(text, value), Result::Success);
        EXPECT_EQ(value.ToUtf8(), text.ToUtf8());
    }
}

TEST_F(Storage, DamagedRegistryIsReportedAndItsGoodLinesKept) {
    using namespace std::string_literals;
    root.write("data/app-registry.ini", "[Application]\nA=1\n\xFF\0\x01garbage\n=\nB=2\\x4\n[ ]\nA=3"s);
    testing::internal::CaptureStderr();
    App::AppRegistry const registry;
    EXPECT_THAT(testing::internal::GetCapturedStderr(),
                testing::HasSubstr("app-registry.ini is damaged, first in line 3"));
    String value;
    EXPECT_EQ(registry.Get("B", value), Result::Success);
    EXPECT_EQ(registry.Get("A", value), Result::Success);
    EXPECT_EQ(value, "1");

    Io::Registry file;
    ASSERT_EQ(file.Construct("/Home/app-registry.ini", false), Result::Success);
    EXPECT_EQ(file.GetAllSectionNamesN().GetCount(), 1) << "what has no name could not be written back";
}

TEST_F(Storage, RegistryThatCannotBeReadIsNotTakenForAnEmptyOne) {
    // It can be opened, but nothing is mapped at its start.
    Io::Registry file;
    EXPECT_EQ(file.Construct("/proc/self/mem", false), Result::IoError);
}

TEST_F(Storage, RegistryThatCannotBeWrittenSaysSo) {
    // With a file in the folder's place nothing can be created below it. Add still succeeds, and
    // the failure shows in Save.
    root.write("data", "a file where the folder should be");
    App::AppRegistry registry;
    EXPECT_EQ(registry.Add("A", "1"), Result::Success);
    EXPECT_TRUE(IsFailed(registry.Save()));
}

TEST_F(Storage, RegistryKilledWhileSavingHoldsTheOldOrTheNewContent) {
    support::Program probe("tests/registry_probe");
    auto const isWhole = [&] {
        // The file is compared as a whole, so a missing, cut off or mixed one counts as broken: it
        // has to be the header, 200,000 times the same letter and the line end.
        std::string const file = probe.root().read("data/app-registry.ini");
        auto const holds = [&](char letter) {
            return file == "[Application]\nValue=" + std::string(200'000, letter) + "\n";
        };
        return holds('a') || holds('b');
    };
    for (int round = 0; round < 10; ++round) {
        support::Process& process = probe.start("");
        // Before the first save is reported there may be no file yet, which isWhole would reject.
        ASSERT_TRUE(probe.waitForOutput("saved 0"));
        // What a reader sees at any moment is what a kill at that moment would leave.
        for (int look = 0; look < 20; ++look) {
            ASSERT_TRUE(isWhole());
        }
        // SIGKILL cannot be caught, so the process gets no chance to finish or tidy up. Waiting
        // for its end makes sure that nothing writes any more during the last look.
        process.kill(SIGKILL);
        process.wait();
        ASSERT_TRUE(isWhole());
    }
}

TEST_F(Storage, ASaveRemovesOnlyTheDraftsOfDeadProcesses) {
    // This process ends at once and has been waited for, so its id belongs to a dead process. The
    // parent of the test serves as the living one.
    support::Process killed({"true"}, {}, root.path(), root.path("output.txt"));
    killed.wait();
    auto const draftOf = [](pid_t process) {
        // A draft carries the id of the process that writes it: process 4711 gives
        // data/app-registry.ini.4711.new.
        return "data/app-registry.ini." + std::to_string(process) + ".new";
    };
    root.write(draftOf(killed.id()), "half");
    root.write(draftOf(getppid()), "half");
    App::AppRegistry().Save();
    EXPECT_FALSE(Io::File::IsFileExist(root.path(draftOf(killed.id()))));
    EXPECT_TRUE(Io::File::IsFileExist(root.path(draftOf(getppid()))));
}

TEST_F(Storage, FoldersAndFilesAreReachedThroughTheirAliases) {
    Io::FileAttributes attributes;
    EXPECT_EQ(Io::File::GetAttributes("/Home/a", attributes), Result::FileNotFound);
    // Without the second argument the parent has to exist, and /Home/a does not. With true, a and
    // b are both created.
    EXPECT_EQ(Io::Directory::Create("/Home/a/b"), Result::FileNotFound);
    EXPECT_EQ(Io::Directory::Create("/Home/a/b", true), Result::Success);
    // The file starts with a byte order mark, which must not turn up in the first line read below.
    root.write("data/a/lines.txt", "\uFEFFone\ntwo");

    Io::Directory folder;
    ASSERT_EQ(folder.Construct("/Home/a/"), Result::Success);
    // The entries are b and lines.txt, without "." and "..". The folder comes first, so index 1 is
    // the file opened below.
    ASSERT_EQ(folder.GetEntries().size(), 2u);
    EXPECT_TRUE(folder.GetEntries()[0].isDirectory);

    Io::File file;
    ASSERT_EQ(file.Construct("/Home/a/" + folder.GetEntries()[1].name, "r"), Result::Success);
    std::vector<std::string> lines;
    // Read keeps the line end and fails once nothing is left, which ends the loop. The last line
    // has no line end and still counts.
    for (String line; !IsFailed(file.Read(line));) {
        lines.push_back(line.ToUtf8());
    }
    EXPECT_THAT(lines, testing::ElementsAre("one\n", "two"));

    // A folder with content is removed only when the second argument is true.
    EXPECT_TRUE(IsFailed(Io::Directory::Remove("/Home/a")));
    EXPECT_EQ(Io::Directory::Remove("/Home/a", true), Result::Success);
    EXPECT_FALSE(Io::File::IsFileExist(root.path("data/a")));
}

TEST_F(Storage, PhoneSettingsHaveDefaultsThatAFileOverrides) {
    using System::SettingInfo;
    // The file sets one volume only, so the media volume below has to come from the default, 12.
    root.write("data/phone-settings.ini", "[Settings]\nsound.ringtone.volume = 5\n");
    int volume = 0;
    EXPECT_EQ(SettingInfo::GetValue(SettingInfo::RingtoneVolume, volume), Result::Success);
    EXPECT_EQ(volume, 5);
    EXPECT_EQ(SettingInfo::GetValue(SettingInfo::MediaVolume, volume), Result::Success);
    EXPECT_EQ(volume, 12);
    // A setting that cannot be had as an int fails just as an unknown key does.
    EXPECT_TRUE(IsFailed(SettingInfo::GetValue(SettingInfo::DeviceName, volume)));
    EXPECT_TRUE(IsFailed(SettingInfo::GetValue("no.such.key", volume)));
}
