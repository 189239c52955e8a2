/*
 * Gives scripts the font providers in two namespaces, `font3` and `vectorfont`, each with its own
 * registrar. Scripts take a provider from its `instance` and have it load and unload font data;
 * for vector fonts they can also set the resolution and the spacing of the data.
 */
#include "font3/DatamngFontProvider.h"
#include "lua/bind/Namespace.h"
#include "vectorfont/VectorFontProvider.h"

using namespace lua::bind;

void registerFont3Bindings(lua_State* state) {
    using font3::DatamngFontProvider;
    Namespace space(state, "font3");
    // Only `instance` is bound, so a script can get hold of the library and pass it on but calls
    // nothing on it.
    space.beginClass<font3::FontLibrary>("FontLibrary").function<&font3::FontLibrary::instance>("instance");
    space.beginClass<DatamngFontProvider>("DatamngFontProvider")
        .function<&DatamngFontProvider::instance>("instance")
        .method<&DatamngFontProvider::loadFontDataFromFile>("loadFontDataFromFile")
        .method<&DatamngFontProvider::unloadFontData>("unloadFontData");
}

void registerVectorFontBindings(lua_State* state) {
    using Data = vectorfont::VectorFontData;
    using Provider = vectorfont::VectorFontProvider;
    Namespace space(state, "vectorfont");
    space.beginClass<Provider>("VectorFontProvider")
        .function<&Provider::instance>("instance")
        .method<&Provider::loadFontData>("loadFontData")
        .method<&Provider::unloadFontData>("unloadFontData");
    // The three spacings can be set in two ways that end in the same setter:
    // `data:setWordSpacePt(2)` and `data.wordSpacePt = 2`. Only the property can also be read, and
    // the native resolution has setters alone.
    space.beginClass<Data>("VectorFontData")
        .method<&Data::setNativeResolutionWidth>("setNativeResolutionWidth")
        .method<&Data::setNativeResolutionHeight>("setNativeResolutionHeight")
        .method<&Data::setWordSpacePt>("setWordSpacePt")
        .method<&Data::setLetterSpacePt>("setLetterSpacePt")
        .method<&Data::setLineSpacePt>("setLineSpacePt")
        .property<&Data::wordSpacePt, &Data::setWordSpacePt>("wordSpacePt")
        .property<&Data::letterSpacePt, &Data::setLetterSpacePt>("letterSpacePt")
        .property<&Data::lineSpacePt, &Data::setLineSpacePt>("lineSpacePt");
}
