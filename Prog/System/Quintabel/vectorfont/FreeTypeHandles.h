#pragma once

// What FreeType's handles point to, so that only our sources need its headers.
struct FT_FaceRec_;
struct FT_LibraryRec_;
struct FT_MemoryRec_;
