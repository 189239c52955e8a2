// The core's types as objects of an image in their own right. One instance of a container stands for all of
// them.

#include "cstl/ArrayRuntime.h"
#include "cstl/BidirectionalList.h"
#include "cstl/BitSet.h"
#include "cstl/ExclusiveBidirectionalList.h"
#include "cstl/ImageArrayPooled.h"
#include "cstl/Pointer.h"
#include "cstl/RefPtr.h"
#include "cstl/StringDC.h"
#include "cstl/StringF.h"
#include "datacompile/AutoRegister.h"
#include "datacompile/ExportArray.h"
#include "datacompile/FieldValue.h"
#include "str/Prop.h"

// `AutoRegister` finds `<char>` in the type's name and marks the record untyped, so it displaces a
// typed instance with the same id, whichever registers first.
DATACOMPILE_REGISTER(cstl::ArrayDynamicBase<char>);
DATACOMPILE_REGISTER(cstl::ArrayRuntime<char>);
DATACOMPILE_REGISTER(cstl::BidirectionalList<char>);
// The nested `<char>` is enough to make this record untyped as well.
DATACOMPILE_REGISTER(cstl::BidirectionalListStoreItem<cstl::Pointer<char>>);
DATACOMPILE_REGISTER(cstl::BitSet);
DATACOMPILE_REGISTER(cstl::ExclusiveBidirectionalList<char>);
DATACOMPILE_REGISTER(cstl::ImageArrayPooled<char>);
DATACOMPILE_REGISTER(cstl::Pointer<char>);
DATACOMPILE_REGISTER(cstl::RefObject);
DATACOMPILE_REGISTER(cstl::RefPtr<char>);
DATACOMPILE_REGISTER(cstl::StringDC<char>);
// The length counts in the id, as 3 * 64, so this record doesn't answer for other lengths: the id
// of a 32-unit string is 96 lower.
DATACOMPILE_REGISTER(cstl::StringF<64>);
DATACOMPILE_REGISTER(datacompile::ExportArray<char>);
DATACOMPILE_REGISTER(datacompile::detail::FieldValue<float>);
DATACOMPILE_REGISTER(datacompile::detail::FieldValue<unsigned>);
DATACOMPILE_REGISTER(str::Prop);
DATACOMPILE_REGISTER(str::detail::ImageEntry);
