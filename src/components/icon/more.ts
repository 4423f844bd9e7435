// Fetched with the first icon that is not in `basic.ts`. Drawn the same way.
export default {
  home: 'M4 10.75 12 4l8 6.75V18.5a1.75 1.75 0 0 1-1.75 1.75H5.75A1.75 1.75 0 0 1 4 18.5zM9.5 20.25V14.5h5v5.75',
} satisfies Record<string, string>
