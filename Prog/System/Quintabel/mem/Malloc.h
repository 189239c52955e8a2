#pragma once

#include "mem/CallSite.h"

#include <cstddef>

// C-style allocation in the default pool. A failure gives null and logs an error. A request for 0 bytes gives
// one shared empty block, which may be freed or reallocated like any other.

void* ovsMalloc(size_t size, void const* codeAddr = mem::callSite());
void* ovsCalloc(size_t count, size_t size, void const* codeAddr = mem::callSite());

/// A size of 0 frees the block and gives null.
void* ovsRealloc(void* block, size_t size, void const* codeAddr = mem::callSite());
void ovsFree(void* block, void const* codeAddr = mem::callSite());

void* ovsMallocAlign(size_t alignment, size_t size, void const* codeAddr = mem::callSite());
void ovsFreeAlign(void* block, void const* codeAddr = mem::callSite());

/// A copy of `text`, to be freed with ovsFree.
char* ovsStrdup(char const* text, void const* codeAddr = mem::callSite());

/// A copy of `text`, to be freed with `delete[]`.
char* ovsStrdupNew(char const* text);
