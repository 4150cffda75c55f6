namespace kest::indexer {}
