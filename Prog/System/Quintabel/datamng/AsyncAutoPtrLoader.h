#pragma once

#include <memory>

namespace datamng {

class AsyncFileLoader;
class ExtPointerData;
class SectionData;

/// Loads, one after the other, the files that one section refers to, on behalf of the section's loader.
class AsyncAutoPtrLoader {
public:
    enum class Status { Working, Done, Failed };

    explicit AsyncAutoPtrLoader(AsyncFileLoader& owner);
    ~AsyncAutoPtrLoader();

    /// Does what can be done without waiting for a read. The section is the same in every call; it is not
    /// kept, because the file table may drop it between two of them.
    Status step(SectionData const& section);

private:
    Status _stepFile(ExtPointerData const& file);

    AsyncFileLoader& _owner;
    /// The reference whose file is being loaded.
    size_t _cursor = 0;
    std::unique_ptr<AsyncFileLoader> _child;
};

} // namespace datamng
