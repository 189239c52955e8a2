/*
 * Checks how a translator builds UTF-16 text from appended pieces and numbered arguments. Pieces
 * are looked up or converted when they are added, while placeholders such as %1% are filled in by
 * getText(), so an argument may be set after the text that names it. The remaining tests cover
 * buffer growth and failures, which must leave the text as it was.
 */
#include "lang/StringTranslator.h"
#include "mem/CreatePool.h"
#include "tests/lang/Wide.h"
#include "tests/support/log/LogCapture.h"

#include <gmock/gmock.h>

namespace {

using cstl::StringTranslator;
using testing::ElementsAre;

TEST(StringTranslator, FillsPlaceholders) {
    struct Case {
        char const* pattern;
        std::u16string text;
        std::vector<std::string> log = {};
    };
    // A percent sign that starts no complete placeholder stays as it is, and an inserted argument
    // is not scanned again, so %3% yields "%1%". The index 4294967297 is 2^32 + 1 and would wrap
    // to the valid 1; it is held at 2147483647 and reported instead.
    Case const cases[] = {
        {"%1% of %16%%01%", u"1 of 1.5000001"},
        {"100%% %0%", u"100% %"},
        {"50% off %1 %x%1% %", u"50% off %1 %x1 %"},
        {"%3%", u"%1%"},
        {"%17%", u"<null>", {"Wrong index in localization string: 17"}},
        {"%4294967297%", u"<null>", {"Wrong index in localization string: 2147483647"}},
        {"%2%", u"<null>", {"No value found for index: 2"}},
    };
    StringTranslator translator(8, mem::defaultPool());
    translator.setBoolArg(true, 1);
    translator.setRawArg("%1%", 3);
    translator.setFloatArg(1.5f, 16);
    for (Case const& test : cases) {
        support::LogCapture const log;
        // Clears the text but keeps the arguments set above the loop.
        translator.reset();
        translator.appendRaw(test.pattern);
        EXPECT_EQ(wide(translator.getText()), test.text) << test.pattern;
        EXPECT_EQ(log.texts(), test.log);
    }
}

TEST(StringTranslator, TranslatesKnownKeysAndConvertsTheRest) {
    static utils::Utf16 const translation[] = {0x0414, '%', '1', '%', 0};
    StringTranslator::findTranslation = [](char const* key) {
        return key == std::string("yes") ? translation : nullptr;
    };
    StringTranslator translator(512, mem::defaultPool());
    translator.appendLoc("yes");
    translator.appendLoc("\x80");
    translator.appendRaw("yes");
    translator.setLocArg("no", 1);
    // The hook can go before getText(), because the lookups were done by the calls above.
    StringTranslator::findTranslation = nullptr;
    EXPECT_EQ(wide(translator.getText()), u"Дno€yes");

    cstl::WeakPtr<utils::Utf16 const> const result = translator.getText();
    // The argument comes from the translator's own text, which this very call invalidates, so its
    // content has to be taken over first.
    translator.setWideArg(translator.getText(), 1);
    EXPECT_FALSE(result);
    translator.appendWide(translator.getText());
    EXPECT_EQ(wide(translator.getText()), u"ДДno€yes€yesДДno€yes€yes");
}

TEST(StringTranslator, GrowsByDoublingEvenFromNothing) {
    for (unsigned const capacity : {4, 0}) {
        StringTranslator translator(capacity, mem::defaultPool());
        EXPECT_EQ(wide(translator.getText()), u"");
        // Ten characters do not fit in 8, so 4 doubles twice to 16. Doubling 0 would stay at 0,
        // yet the same 16 is expected.
        translator.appendRaw("0123456789");
        EXPECT_EQ(translator.getCapacity(), 16u);
        EXPECT_EQ(wide(translator.getText()), u"0123456789");
    }
}

TEST(StringTranslator, AFailureIsLoggedAndChangesNothing) {
    mem::PoolPtr pool;
    mem::createBufferPool(pool, "small", 4096, mem::defaultPool(), false);
    StringTranslator translator(8, pool);
    translator.appendRaw("kept");

    support::LogCapture const log(ovs::MSG_ERROR);
    std::vector<utils::Utf16> tooLong(5001, 'x');
    tooLong.back() = 0;
    // 4 kept and 5000 new characters make the 5004 in the message; at two bytes each they exceed
    // the 4096-byte pool.
    translator.appendWide(tooLong.data());
    translator.appendLoc(nullptr);
    // Arguments are numbered 1 to 16. Indexes outside that range add no error to the log.
    translator.setBoolArg(true, 0);
    translator.setBoolArg(true, 17);
    EXPECT_EQ(wide(translator.getText()), u"kept");
    EXPECT_THAT(log.texts(), ElementsAre("Failed to ensure capacity 5004 while reallocating buffer",
                                         "appendLoc(): with NULL"));
}

} // namespace
