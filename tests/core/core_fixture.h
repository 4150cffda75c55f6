#pragma once
#include "core/src/api/core_handle.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>

/// A core with a library of songs that need no files.
class CoreFixture : public testing::Test
{
protected:
    void add(std::string path, std::string title = "", std::string artist = "", std::string provider = "")
    {
        const std::lock_guard hold(core->lock);
        ASSERT_NE(core->state.addSong({.path = std::move(path),
                                       .title = std::move(title),
                                       .artist = std::move(artist),
                                       .format = "mp3",
                                       .karaokeProvider = std::move(provider)}),
                  0);
        kest::core::noteLibraryChanged(*core);
    }

    const std::unique_ptr<kest_core, void (*)(kest_core *)> core{kest_core_create(), kest_core_destroy};
};
