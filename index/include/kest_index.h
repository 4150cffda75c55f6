#pragma once
// The media index reader.
