#pragma once
// The tag library Velt: tags of media files and structured documents.
