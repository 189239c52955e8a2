/*
 * Publishes text building and the control of language tables to Lua under "gprj". A script
 * constructs its own DefaultStringTranslator, appends pieces, sets arguments and reads the result
 * with getText. The LANGUAGE_IO entries are functions of the class and need no such object.
 */
#include "gprj/Language.h"
#include "gprj/StringTranslator.h"
#include "lua/bind/Namespace.h"

using namespace lua::bind;
using gprj::LANGUAGE_IO;
using gprj::StringTranslator;

namespace {

// Hands the value back to the script after storing it: setBoolArg(true, 2) sets argument 2 and
// returns true.
bool setBoolArg(StringTranslator& self, bool value, int index) {
    self.setBoolArg(value, index);
    return value;
}

float setFloatArg(StringTranslator& self, float value, int index) {
    self.setFloatArg(value, index);
    // This is the value as the script passed it, not one read back from the translator.
    return value;
}

} // namespace

void registerGprjBindings(lua_State* state) {
    Namespace space(state, "gprj");
    space.beginClass<StringTranslator>("DefaultStringTranslator")
        .constructor<>()
        .method<&StringTranslator::reset>("reset")
        .method<&StringTranslator::appendLoc, NilAllowed>("appendLoc")
        .method<&StringTranslator::appendRaw, NilAllowed>("appendRaw")
        .method<&StringTranslator::appendWide, NilAllowed>("appendWide")
        .method<&StringTranslator::setRawArg>("setRawArg")
        .method<&StringTranslator::setLocArg>("setLocArg")
        .method<&StringTranslator::setWideArg>("setWideArg")
        .method<&setBoolArg>("setBoolArg")
        .method<&setFloatArg>("setFloatArg")
        .method<&StringTranslator::getText>("getText");

    space.beginClass<LANGUAGE_IO>("LANGUAGE_IO")
        .function<&LANGUAGE_IO::exists>("exists")
        .function<&LANGUAGE_IO::SelectLanguage>("SelectLanguage")
        .function<&LANGUAGE_IO::LoadTbl>("LoadTbl")
        .function<&LANGUAGE_IO::UnloadTbl>("UnloadTbl")
        .function<&LANGUAGE_IO::getSelectedLangName>("getSelectedLangName");
}
